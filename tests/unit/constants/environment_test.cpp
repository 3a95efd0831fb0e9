#include "tarvik/constants/environment.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"
#include "tarvik/constants/run_identity.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(RuntimeEnvironment, FollowsTheVariables)
{
    auto plain = read_runtime_environment({{"TARVIK__CONFIG_FOLDER", ""}, {"XPREFECT__A", "1"}});
    EXPECT_EQ(plain.debug, 0);
    EXPECT_FALSE(plain.in_prefect || plain.in_docker() || plain.scenario_config_folder);

    auto other = read_runtime_environment({{"TARVIK_DEBUG", "2"},
                                           {"PREFECT__CONTEXT", ""},
                                           {"TARVIK__CONFIG_FOLDER", "settings"},
                                           {"TARVIK_ENV", "docker"}});
    EXPECT_EQ(other.debug, 2);
    EXPECT_TRUE(other.in_prefect && other.in_docker());
    EXPECT_EQ(other.scenario_config_folder, "settings");

    for (std::string debug : {"", "yes", "1.5"})
        EXPECT_THROW(read_runtime_environment({{"TARVIK_DEBUG", debug}}), ValueError) << debug;
}

class OtherHost : public Host
{
public:
    explicit OtherHost(std::string script, std::string version = {})
        : script_(std::move(script)), version_(std::move(version))
    {
    }
    std::string script_name() const override { return script_; }
    std::string orchestrator_version() const override { return version_; }

private:
    std::string script_, version_;
};

TEST(RunIdentity, AsksTheHost)
{
    EXPECT_EQ(tarvik_run_id().size(), 32u);
    EXPECT_EQ(tarvik_run_id(), tarvik_run_id());

    set_host(std::make_unique<OtherHost>("/home/ann/pay.bills.py", "3.1.4"));
    EXPECT_EQ(get_running_script_name(), "pay.bills");
    EXPECT_EQ(get_prefect_major_version(), 3);
    for (std::string script : {"", "<input>", "<stdin>"}) {
        set_host(std::make_unique<OtherHost>(script));
        EXPECT_EQ(get_running_script_name(), "console");
        EXPECT_EQ(get_prefect_major_version(), std::nullopt);
    }
    set_host(std::make_unique<Host>());
}

}
}
