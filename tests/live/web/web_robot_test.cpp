/*
 * Drives a headless browser through a web robot and checks the effect inside the page, in error
 * messages and among the processes. The fixture starts a local recognition service, then the
 * context, then the robot, and opens a small form from a data URL. Pages report through
 * document.title, which title() reads back with a script, so a test compares what the page did
 * with what the robot was told to do. Pages that need slow answers come from a scripted HTTP
 * server and from a WebSocket that replies late. The later tests kill or close processes while the
 * robot is in use and check that errors, recovery and cleanup follow.
 */
#include "support/browser_family.h"
#include "support/http_server.h"
#include "support/local_cloud.h"
#include "support/message_of.h"
#include "support/processes.h"
#include "support/temporary_folder.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/sleep.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/robot/robot_factory.h"
#include "tarvik/search/objects.h"

#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <csignal>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <thread>

namespace tarvik {

namespace {

using testing_support::LocalCloud;

// The button copies the field into the title, so one look at the title proves both that the text
// arrived and that the click hit.
const std::string FORM = R"(<!DOCTYPE html><meta charset="utf-8"><title>Form</title>
<body style="font: 18px sans-serif; padding: 40px; line-height: 60px">
<div>Name &nbsp; <input id="field" style="width: 300px; height: 30px"></div>
<button style="font: 18px sans-serif; padding: 8px 30px" onclick="document.title = field.value">Save</button>)";

// A server for the WebSocket of one page, which answers each message a second later.
class LateSocket
{
public:
    ~LateSocket()
    {
        // The thread may be blocked in accept or in read. Shutting down both sockets wakes it from
        // either, and without that the join would never return. After a failed read the thread
        // still sleeps its second, so destruction can take that long.
        shutdown(acceptor_.native_handle(), SHUT_RDWR);
        shutdown(stream_.next_layer().native_handle(), SHUT_RDWR);
        thread_.join();
    }
    int port() const { return acceptor_.local_endpoint().port(); }

private:
    void serve()
    {
        // The calls report through this error code instead of throwing, since an exception leaving
        // the thread would end the whole test program. Any error also ends the loop.
        boost::system::error_code ended;
        acceptor_.accept(stream_.next_layer(), ended);
        if (!ended)
            stream_.accept(ended);
        // Serves a single connection and echoes messages one by one. The buffer is cleared after
        // each round because read appends to it, and the next reply would otherwise repeat the
        // earlier messages.
        for (boost::beast::flat_buffer message; !ended; message.clear()) {
            stream_.read(message, ended);
            std::this_thread::sleep_for(std::chrono::seconds(1));
            if (!ended)
                stream_.write(message.data(), ended);
        }
    }

    boost::asio::io_context context_;
    // Port 0 lets the system pick a free port, which port() reads back for the page's script.
    boost::asio::ip::tcp::acceptor acceptor_{context_, {boost::asio::ip::address_v4::loopback(), 0}};
    boost::beast::websocket::stream<boost::asio::ip::tcp::socket> stream_{context_};
    // Must stay the last member: serve() starts at once and uses the acceptor and the stream,
    // which have to be constructed by then.
    std::thread thread_{[this] { serve(); }};
};

}

std::ptrdiff_t count_open_files()
{
    // The iterator holds a descriptor of its own while it counts. It is included in every count,
    // so differences between two counts stay right.
    std::filesystem::directory_iterator files("/proc/self/fd");
    return std::distance(begin(files), end(files));
}

// With the real capture process, and the local cloud's recognition.
class WebRobotTest : public testing::Test
{
protected:
    WebRobotTest()
    {
        auto config = std::make_shared<TarvikConfig>();
        config->vision_server.hostname = cloud.url("/");
        config->credentials.client_id = LocalCloud::CLIENT_ID;
        config->credentials.api_key = LocalCloud::API_KEY;
        config->credentials.token_folder = folder.path();
        config->streaming.enabled = config->cache.enabled = false;
        context = GlobalContext::create(config, {.register_at_exit_close = false});
        robot = create_web_robot({.headless = true, .resolution = {1000, 700}, .global_context = context});
        // Base64 keeps the quotes, spaces and # signs of the markup from being read as parts of
        // the URL.
        robot->go_to_url({.url = "data:text/html;base64," + to_base64(as_bytes(FORM))});
    }
    // Some tests have closed the context themselves, so this may be the second close.
    ~WebRobotTest() override { context->close(); }

    std::string title() { return robot->execute_script({.script = "return document.title"}).as_text(); }

    TemporaryFolder folder;
    LocalCloud cloud{{}};
    // Declared after the folder and the cloud and before the context and the robot: what the first
    // two hold open belongs to the baseline, and what the last two open has to be gone after
    // close.
    const std::ptrdiff_t files_before = count_open_files();
    BrowserFamily family;
    std::shared_ptr<GlobalContext> context;
    std::shared_ptr<WebRobot> robot;
};

TEST_F(WebRobotTest, FillsAForm)
{
    robot->type_text({.element = Input("Name"), .text_to_type = "Jiří"});
    robot->click({.elements = {Button("Save")}});
    EXPECT_EQ(title(), "Jiří");
    context->close();
    // Checked once, without polling: close() may return only when the browser's processes have
    // ended.
    EXPECT_TRUE(family.is_gone());
    EXPECT_EQ(count_open_files(), files_before) << "a night has many robots";
}

TEST_F(WebRobotTest, ChoosesTheEntryOfAListOnceHoweverItIsTyped)
{
    // The change handler appends to the title, which starts empty. One change to 2024 gives
    // "2024"; a second event would give "20242024", and a stop at 2021 on the way would show up as
    // well.
    const std::string LISTS =
        R"(<!DOCTYPE html><body style="margin:0"><select id=year style="width:200px; height:30px"
            onchange="document.title += value"><option>2020<option>2021<option>2024<option selected>2027</select>
        <select id=unit style="width:200px; height:30px"><option value="">none<option selected>kg</select>)";
    // Fixed boxes inside the two lists, which are 200 by 30 pixels each and stand side by side
    // from the top left corner.
    const BoundBox year(10, 5, 190, 25, TarvikCoreElementLabels::INPUT_ELEMENT),
        unit(215, 5, 390, 25, TarvikCoreElementLabels::INPUT_ELEMENT);
    const std::function<void(const char*)> WAYS[] = {
        [&](const char* text) { robot->type_text({.element = year, .text_to_type = text}); },
        [&](const char* text) { robot->clear_and_type({.element = year, .text_to_type = text}); },
        [&](const char* text) {
            robot->type_text({.element = year, .text_to_type = text, .per_char_sleep_time = 0.01});
        },
    };
    for (const auto& type : WAYS) {
        // Loading the page again empties the title and selects 2027 once more, so each way of
        // typing starts alike.
        robot->go_to_url({.url = "data:text/html;base64," + to_base64(as_bytes(LISTS))});
        // The line break is not part of the entry's name in the message, and the failed choice
        // must not fire a change event.
        EXPECT_THAT(message_of([&] { type("2029\n"); }), testing::HasSubstr("no entry '2029'"));
        EXPECT_EQ(title(), "");
        type("2024\n");
        EXPECT_EQ(title(), "2024");
    }
    // Clearing a list means choosing its entry with the empty value. The list of units has one;
    // the list of years has none, so there clearing must fail and leave 2024 selected.
    robot->clear_text({.element = unit});
    EXPECT_EQ(robot->execute_script({.script = "return unit.value"}).as_text(), "");
    EXPECT_THAT(message_of([&] { robot->clear_text({.element = year}); }),
                testing::HasSubstr("no empty entry"));
    EXPECT_EQ(title(), "2024");
}

TEST_F(WebRobotTest, FailsWhereAPageAsksAndGetsCancel)
{
    const auto save = [&] { robot->click({.elements = {Button("Save")}}); };
    // Empties the title, so that a result of the step before can't pass for the new one, and
    // replaces the handler instead of adding a second.
    const auto on_save = [&](const std::string& work) {
        robot->execute_script({.script = "document.title = ''; document.querySelector('button').onclick = "
                                         "() => " +
                                         work});
    };
    const std::string pay = "{ document.title = confirm('Release 10 payments?') ? 'paid' : 'kept' }";
    // The question comes once during the click and once 300 ms after it. Both times the error must
    // come from the click that caused it, not from the next command.
    for (const std::string& work : {pay, "setTimeout(() => " + pay + ", 300)"}) {
        on_save(work);
        EXPECT_THAT(message_of<RuntimeError>(save), testing::HasSubstr("'Release 10 payments?'"));
        EXPECT_EQ(title(), "kept") << "the next step has nothing to do with it";
    }
    // An alert offers no choice, so the click succeeds and the handler runs on past it.
    on_save("{ alert('Saved'); document.title = 'saved' }");
    save();
    EXPECT_EQ(title(), "saved");
    // With the page's own confirm replaced, no dialog opens and nothing is left to fail on.
    robot->execute_script({.script = "window.confirm = () => true"});
    on_save(pay);
    save();
    EXPECT_EQ(title(), "paid");

    const std::string ask = "{ document.title = prompt('For which year?') ?? 'none' }";
    on_save(ask);
    const std::string message = message_of<RuntimeError>(save);
    // Cuts the suggested script out of the error message and runs it as a user would. If the start
    // is missing, begin is npos, the largest value, and the assertion stops the test before
    // substr.
    const std::size_t begin = message.find("window."), end = message.find("\")`");
    ASSERT_LT(begin, end) << message;
    robot->execute_script({.script = message.substr(begin, end - begin)});
    on_save(ask);
    save();
    EXPECT_EQ(title(), "the text") << "the advice helps";
}

TEST_F(WebRobotTest, WaitsUntilThePageHasDealtWithAnInput)
{
    const httplib::Headers HTML{{"Content-Type", "text/html"}};
    testing_support::ScriptedServer server;
    LateSocket socket;
    auto serve = [&](const std::string& path, const std::string& body, double pause = 0) {
        server.answer(path, {{.body = body, .headers = HTML, .pause = pause}});
    };
    // Ends inside an open script element, which the text of each page continues and closes. The
    // slide has a delay of 0.6 s and a duration of 0.3 s, so for 0.6 s after the click nothing
    // moves, and done() comes after about 0.9 s.
    const std::string HEAD = R"(<!DOCTYPE html><style>
        body { margin: 0 } #button { position: absolute; left: 20px; top: 20px; width: 100px; height: 40px }
        #spinner { position: absolute; top: 200px; width: 40px; height: 40px; background: #00f }
        .turns { animation: turn 1s linear infinite } @keyframes turn { to { transform: rotate(360deg) } }
        #slides { transition: margin-left .3s .6s }</style>
        <button id="button">Go</button><div id="text">before</div><div id="spinner"></div><div id="slides">x</div>
        <script>
            const done = () => { spinner.className = ""; text.textContent = "after"; document.title = "done"; };
            const after = (milliseconds, work) => setTimeout(work, milliseconds);
        </script><script>)";
    serve("/answer", "xx", 1.1);
    serve("/next", "<title>done</title>xx", 0.7);
    serve("/framed", HEAD + "button.onclick = () => fetch('/answer').then(r => r.text())"
                            ".then(() => { done(); parent.postMessage(1, '*') })</script>");

    // The outer button is removed so that the click lands on the button at the same place in the
    // frame. The frame then posts a message, because title() reads only the outer document.
    const std::string FRAME = "<style>iframe { position: absolute; left: 0; top: 0; border: 0 }</style>"
                              "<script>onmessage = done; button.remove()</script>";
    const std::string LOCALHOST = "http://localhost" + server.url().substr(server.url().rfind(':'));
    // Each page calls done(), or moves to a page titled "done", only when its work is over. The
    // delays differ in kind: a 400 ms timer before any request, 2500 ms with only a spinner to
    // see, or 30 steps of 20 ms, 600 ms in all. The last page never stops moving, so waiting for
    // stillness alone would not end.
    const std::pair<const char*, std::string> PAGES[] = {
        {"no visible effect", "button.onclick = () => document.title = 'done'</script>"},
        {"a late answer", "button.onclick = () => fetch('/answer').then(r => r.text()).then(done)</script>"},
        {"one answer after the other, behind a spinner",
         "button.onclick = async () => { spinner.className = 'turns';"
         "for (let i = 0; i < 2; ++i) await (await fetch('/answer')).text(); done() }</script>"},
        {"a pause in typing",
         "let timer; button.onclick = () => { clearTimeout(timer);"
         "timer = after(400, () => fetch('/answer').then(r => r.text()).then(done)) }</script>"},
        {"work that only a spinner tells of",
         "button.onclick = () => { spinner.className = 'turns'; after(2500, done) }</script>"},
        {"something that slides in late", "button.onclick = () => { slides.style.marginLeft = '300px';"
                                          "slides.ontransitionend = done }</script>"},
        {"something that fades in step by step",
         "button.onclick = () => { text.textContent = '...'; let step = 0; const timer = setInterval(() => {"
         "if (++step == 30) { clearInterval(timer); done() } }, 20) }</script>"},
        {"something that fades in with each picture",
         "button.onclick = () => { text.textContent = '...'; let step = 0; const draw = () => "
         "++step == 30 ? done() : requestAnimationFrame(draw); draw() }</script>"},
        {"a message to its server",
         fmt::format("const socket = new WebSocket('ws://127.0.0.1:{}'); socket.onmessage = done;"
                     "button.onclick = () => {{ text.textContent = '...'; socket.send('x') }}</script>",
                     socket.port())},
        {"another page", "button.onclick = () => location = '/next'</script>"},
        {"a page that asks whether to leave it", "onbeforeunload = event => event.preventDefault(); "
                                                 "button.onclick = () => location = '/next'</script>"},
        {"a page that prints", "button.onclick = () => { print(); done() }</script>"},
        {"a frame", "</script><iframe src='/framed'></iframe>" + FRAME},
        {"a frame of another site", "</script><iframe src='" + LOCALHOST + "/framed'></iframe>" + FRAME},
        {"motion without an end",
         "setInterval(() => spinner.style.left = Date.now() / 9 % 900 + 'px', 30);"
         "button.onclick = () => fetch('/answer').then(r => r.text()).then(done)</script>"},
    };
    for (const auto& [what, page] : PAGES) {
        SCOPED_TRACE(what);
        serve("/page", HEAD + page);
        robot->go_to_url({.url = server.url("/page")});
        const double start = monotonic_time();
        // The box lies within the button, which covers 20 to 120 across and 20 to 60 down.
        robot->click({.elements = {BoundBox(30, 30, 50, 50)}});
        // Read straight after the click, without polling, so the click itself must have waited for
        // the page's work.
        EXPECT_EQ(title(), "done");
        EXPECT_LT(monotonic_time() - start, 20);
    }
    const double start = monotonic_time();
    robot->go_to_url({.url = server.url("/page")});
    EXPECT_LT(monotonic_time() - start, 20) << "it was open already";
    // Chrome prints its own function as "function setTimeout() { [native code] }". The text
    // without a name is that of a wrapped function, so the page sees a wrapper here, which must
    // still carry the original name.
    EXPECT_EQ(robot->execute_script({.script = "return `${setTimeout}` + setTimeout.name"}).as_text(),
              "function () { [native code] }setTimeout");
}

TEST_F(WebRobotTest, NamesAPageThatCrashesAndOpensItAgain)
{
    const std::string page = robot->get_current_url({});
    const auto names_it =
        testing::AllOf(testing::HasSubstr("The browser is lost"), testing::HasSubstr("has crashed"));
    EXPECT_THAT(message_of([&] { robot->go_to_url({.url = "chrome://crash"}); }), names_it);

    robot->go_to_url({.url = page});
    auto waiting = std::async(std::launch::async, [&] {
        return message_of([&] { robot->click({.elements = {BoundBox(900, 600, 910, 610)}, .wait = true}); });
    });
    // Gives the click on the other thread time to begin, so that the kill meets a command in
    // progress.
    tarvik_sleep(1);
    // Limited to the process group of this test's browser, so that renderers of other browsers on
    // the machine survive.
    output_of(fmt::format("pkill -KILL -g {} -f type=renderer", getpgid(family.members().at(0))));
    EXPECT_THAT(waiting.get(), names_it);
    const double start = monotonic_time();
    robot->go_to_url({.url = page, .wait = true});
    EXPECT_LT(monotonic_time() - start, 60) << "the new browser shows what the old one showed";
}

TEST_F(WebRobotTest, ClosesWhileAPageNeverAnswers)
{
    testing_support::ScriptedServer server;
    server.answer("/silent", {{.body = "xx", .pause = 600}});
    auto opening = std::async(std::launch::async, [&] {
        return message_of([&] { robot->go_to_url({.url = server.url("/silent")}); });
    });
    // Waits for the request to reach the server; closing earlier would not test a load that is
    // under way.
    EXPECT_TRUE(comes_true([&] { return !server.requests("/silent").empty(); }));
    const double start = monotonic_time();
    robot->close();
    EXPECT_LT(monotonic_time() - start, 9);
    // The interrupted load must end with an error and not look like a page that opened. The get
    // also waits for the other thread.
    EXPECT_NE(opening.get(), "");
}

TEST_F(WebRobotTest, GoesOnWhenItsBrowserCloses)
{
    for (int process : family.members())
        kill(process, SIGKILL);
    // The first command may still meet the dead browser and fail, so the question is repeated
    // until a new browser answers with its blank page.
    EXPECT_TRUE(comes_true([&] {
        try {
            return robot->get_current_url({}) == "about:blank";
        } catch (const Error&) { // the command that finds the browser gone fails
            return false;
        }
    }));
    // Shows that the new browser takes input too, not just questions about its address.
    robot->click({.elements = {BoundBox(10, 10, 20, 20)}});
}

TEST_F(WebRobotTest, LeavesNoBrowserBehindWhenItsProcessIsKilled)
{
    int capture = std::atoi(output_of(fmt::format("pgrep -P {} -f ^tarvik_runner", getpid())).c_str());
    // When pgrep finds nothing, atoi gives 0, and kill(0, SIGKILL) would hit the test's own
    // process group.
    ASSERT_GT(capture, 0);
    kill(capture, SIGKILL);
    EXPECT_THROW(robot->get_current_url({}), ChildProcessRunnerError);
    context->close();
    // SIGKILL leaves the capture process no chance to end its browser, so the browser's end may
    // come a little later and is polled for.
    EXPECT_TRUE(comes_true([&] { return family.is_gone(); }));
}

}
