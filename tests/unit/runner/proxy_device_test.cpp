#include "tarvik/runner/proxy_device.h"

#include "support/fake_runner_manager.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;

TEST(ProxyDevice, SendsEveryKindOfArgumentAndResult)
{
    auto manager =
        std::make_shared<FakeRunnerManager>(std::vector{Screen(cv::Mat(4, 6, CV_8UC3, cv::Scalar(1, 2, 3)))});
    ProxyDevice device(manager->robot_id(), manager);
    BoundBox box(10, 20, 30, 40, TarvikCoreElementLabels::AREA_TYPE_BOX, 0.5);
    box.text = "Save";
    box.extra_data.set("row", 3);

    device.click(box, -3, 4, true);
    device.type_text(std::nullopt, "žluť", true);
    device.hot_key(BaseKey::LEFT_CONTROL + BaseKey::KEY_C);
    manager->device.results["get_tab_id"] = 7;
    EXPECT_EQ(device.get_tab_id(), 7);
    manager->device.results["execute_script"] = ValueMap{{"width", 1.5}};
    EXPECT_EQ(device.execute_script("return size"), Value(ValueMap{{"width", 1.5}}));
    manager->device.results["transfer_files_from_guests_clipboard"] = ValueList{"/tmp/a b.txt"};
    EXPECT_THAT(device.transfer_files_from_guests_clipboard("/tmp"), ElementsAre("/tmp/a b.txt"));
    EXPECT_TRUE(device.is_running());
    EXPECT_EQ(device.get_screen().width(), 6);

    const auto& calls = manager->device.calls;
    auto clicked = calls[0].argument<BoundBox>(0);
    EXPECT_EQ(clicked, box);
    EXPECT_EQ(clicked.identifier, box.identifier);
    EXPECT_EQ(clicked.extra_data, box.extra_data);
    EXPECT_EQ(calls[0].argument<int>(1), -3);
    EXPECT_TRUE(calls[0].argument<bool>(3));
    EXPECT_EQ(calls[1].argument<std::optional<BoundBox>>(0), std::nullopt);
    EXPECT_EQ(calls[1].argument<std::string>(1), "žluť");
    EXPECT_EQ(calls[2].argument<KeyChain>(0), BaseKey::LEFT_CONTROL + BaseKey::KEY_C);
}

TEST(ProxyDevice, ReachesListedOperationsOnly)
{
    FakeRunnerManager manager;
    for (const char* name : {"logger", "supported_modifier_keys", "~BaseDevice", "update", "robot_id", ""})
        EXPECT_THROW(manager.mediate_command(name), AttributeError) << name;
    EXPECT_THROW(manager.mediate_command("click", {1}), TypeError);
    EXPECT_THROW(manager.mediate_command("switch_tab", {"second"}), TypeError);
    EXPECT_TRUE(manager.device.calls.empty());
}

}
}
