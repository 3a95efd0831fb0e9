#include "support/browser_family.h"
#include "support/fast_time.h"
#include "support/http_server.h"
#include "support/message_of.h"
#include "support/processes.h"
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "tarvik/base/text.h"
#include "tarvik/device/line_break.h"
#include "tarvik/device/web/browser.h"
#include "tarvik/device/web/driver_program.h"
#include "tarvik/device/web/web_device.h"
#include "tarvik/image/pixels.h"

#include <csignal>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <opencv2/core.hpp>
#include <opencv2/imgproc.hpp>
#include <sys/socket.h>
#include <sys/wait.h>

namespace tarvik {

namespace {

const std::string MARKED_PAGE = R"(<!DOCTYPE html><meta charset="utf-8"><title>x</title>
<body style="margin:0; width:3000px; height:5000px">
<div id="mark" style="position:absolute; left:700px; top:300px; width:6px; height:6px; background:#f0f"></div>
<script>
    let events = "";
    for (const name of ["mousedown", "mouseup", "dblclick", "contextmenu"])
        mark.addEventListener(name, () => events += name + " ");
</script>)";

const httplib::Headers HTML{{"Content-Type", "text/html"}};
const std::vector<std::string> NO_WINDOW{"--headless", "--window-size=1920,1080"};

std::string address_of(const std::string& page)
{
    return "data:text/html;charset=utf-8;base64," + to_base64(as_bytes(page));
}

// Where the picture shows the mark.
BoundBox find_mark(const Screen& screen)
{
    cv::Mat is_mark;
    cv::inRange(screen.image(), cv::Scalar(255, 0, 255), cv::Scalar(255, 0, 255), is_mark);
    int left = screen.width(), top = screen.height(), right = 0, bottom = 0;
    for (int y = 0; y < is_mark.rows; ++y)
        for (int x = 0; x < is_mark.cols; ++x)
            if (is_mark.at<std::uint8_t>(y, x)) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    return BoundBox(left, top, right, bottom);
}

}

// One browser for all; each test opens a page of its own.
class WebDeviceTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        device = std::make_unique<WebDevice>("web-1", WebDeviceSpecs{.browser_settings = NO_WINDOW});
        device->start();
    }
    static void TearDownTestSuite() { device.reset(); }

    static void show(const std::string& page) { device->open_website(address_of(page)); }
    static std::string run(const std::string& script) { return device->execute_script(script).as_text(); }

    static std::unique_ptr<WebDevice> device;
};
std::unique_ptr<WebDevice> WebDeviceTest::device;

TEST_F(WebDeviceTest, ClicksWhatThePictureShows)
{
    show(MARKED_PAGE);
    EXPECT_EQ(find_mark(device->get_screen()), BoundBox(700, 300, 706, 306));
    for (const char* change : {"", "scrollTo(500, 200)", "document.body.style.zoom = 1.5",
                               "document.documentElement.style.transform = 'translate(-90px, 40px)'",
                               "innerWidth = 100; visualViewport = null"}) {
        run(std::string(change) + "; return events = ''");
        device->click(find_mark(device->get_screen()), 0, 0, false);
        EXPECT_EQ(run("return events"), "mousedown mouseup ") << change;
    }

    BoundBox mark = find_mark(device->get_screen());
    run("return events = ''");
    device->double_click(mark, 0, 0);
    device->right_click(mark, 0, 0);
    device->click(mark, 0, 0, true);
    device->move_over(mark, 50, 50);
    device->release();
    EXPECT_EQ(run("return events"),
              "mousedown mouseup mousedown mouseup dblclick mousedown contextmenu mouseup mousedown ");
}

// As on forms that check a field when it is left, and say what is wrong with it above the button.
TEST_F(WebDeviceTest, ClicksWhatMovesWhileItIsPressed)
{
    show(R"(<body style="margin:0"><input id=field autofocus><div id=message></div>
        <button id=save style="display:block; width:100px; height:20px">Save</button><script>
            var saved = 0;
            save.onclick = () => ++saved;
            field.onblur = () => message.style.height = message.style.height ? "" : "60px";
        </script>)");
    for (int times = 1; times <= 2; ++times) { // once down, once up again
        run("field.focus(); return ''");
        const auto place = [](const char* side) {
            return static_cast<int>(
                device
                    ->execute_script(fmt::format("return Math.round(save.getBoundingClientRect().{})", side))
                    .as_integer());
        };
        device->click(BoundBox(10, place("top"), 50, place("bottom")), 0, 0, false);
        EXPECT_EQ(device->execute_script("return saved").as_integer(), times);
    }
}

TEST_F(WebDeviceTest, TellsWhatAClickDoesToAControl)
{
    struct Case
    {
        const char* control;
        bool is_switch_wanted;
        bool has_reacted;
        const char* told = ""; // before the click
    };
    for (const auto& [control, is_switch_wanted, has_reacted, told] : std::vector<Case>{
             {"<input type=checkbox id=x>", true, true, "switch"},
             {"<input type=checkbox id=x disabled>", true, false, "switch disabled"},
             {"<fieldset disabled><label id=x><input type=checkbox> Blocked</label></fieldset>", true, false,
              "switch disabled"},
             {"<input type=checkbox id=x onclick='event.preventDefault()'>", true, false, "switch"},
             {"<input type=checkbox id=x onclick='event.preventDefault(); document.body.append(\"Sure?\", "
              "document.createElement(\"button\"))'>",
              true, true, "switch"},
             {"<table><tr onclick='className = \"on\"; y.innerHTML = \"<b>Gas</b>\"'><td><input "
              "type=checkbox id=x "
              "onclick='event.preventDefault()'></table><p id=y>",
              true, false, "switch"},
             {"<input type=radio id=x checked>", true, false, "switch chosen"},
             {"<div class=switch><input type=checkbox style='opacity:0; width:0' disabled><i "
              "id=x>on</i></div>",
              true, false, "switch disabled"},
             {"<div role=switch aria-checked=false id=x onclick='ariaChecked = true'>Mail</div>", true, true,
              "switch"},
             {"<div role=switch aria-checked=false aria-disabled=true id=x>Mail</div>", true, false,
              "switch disabled"},
             {"<div class=own><i id=x onclick='parentNode.className += \" on\"'>Mail</i></div>", true, true},
             {"<p id=x>Signing in with two factors</p>", true, false},
             {"<table><tr><th id=x>Paid<th>Sum</table>", true, false, "heading"},
             {"<button id=x onclick='0'>Save</button>", false, true},
             {"<button id=x disabled>Save</button>", false, false, "disabled"},
             {"<button id=x disabled style='pointer-events:none'>Save</button>", false, false, "disabled"},
             {"<div style='pointer-events:none'><button id=x onclick='after(this)'>Save</button></div>",
              false, false, "disabled"},
             {"<div inert><button id=x onclick='after(this)'>Save</button></div>", false, false, "disabled"},
             {"<div style='cursor:pointer' onclick='0'><button id=x "
              "style='pointer-events:none'>Save</button></div>",
              false, true},
             {"<button id=x aria-disabled=true onclick='after(this)'>Save</button>", false, true, "disabled"},
             {"<div role=menu onmousedown='firstChild.append(document.createElement(\"i\"))'><div "
              "role=menuitem>New</div><div role=menuitem aria-disabled=true id=x "
              "style='pointer-events:none'>Remove</div></div>",
              false, false, "disabled"},
             {"<a href='#' class='btn disabled' id=x>Next</a>", false, false, "disabled"},
             {"<ul><li class=disabled onclick='event.preventDefault()'><span id=x>Eight</span></ul>", false,
              false, "disabled"},
             {"<ul><li role=menuitem><a class=disabled id=x style='pointer-events:none'>Reply</a></ul>",
              false, false, "disabled"},
             {"<i id=y></i><div role=menuitem aria-disabled=true id=x onmouseover='y.className = \"near\"' "
              "onmousedown='after(this); nextSibling.remove(); y.className = \"on\"' "
              "onclick='y.className = \"on\"'>Toys</div>",
              false, false, "disabled"},
             {"<button onclick='0'><a style='pointer-events:none' id=x>Reply</a></button>", false, true},
             {"<div class=item>New</div><div class='item disabled' id=x>Rights</div>", false, false,
              "disabled"},
             {"<label id=x><input type=checkbox disabled> News</label>", false, false, "disabled"},
             {"<nav><p style='cursor:pointer'>New</p><p id=x style='color:silver'>Rights</p></nav>", false,
              false, "disabled"},
             {"<nav><p style='cursor:pointer'>New</p><p id=x style='cursor:pointer; "
              "color:silver'>Now</p></nav>",
              false, true},
             {"<div onclick='after(this)'><input disabled id=x style='pointer-events:none'></div>", false,
              true, "disabled"},
         }) {
        SCOPED_TRACE(control);
        show(std::string("<body style='margin:40px'><script>const after = one => "
                         "one.after(document.createElement('b'))</script>") +
             control);
        device->get_screen();
        auto side = [&](const char* name) {
            return static_cast<int>(
                device->execute_script(fmt::format("return Math.round(x.getBoundingClientRect().{})", name))
                    .as_integer());
        };
        const BoundBox box(side("left"), side("top"), side("right"), side("bottom"));
        device->get_screen();
        const auto state = device->control_at(box, is_switch_wanted);
        ASSERT_TRUE(state);
        std::string all;
        for (const auto& [is_so, name] : {std::pair(state->is_switch, " switch"),
                                          {state->is_chosen, " chosen"},
                                          {state->is_disabled, " disabled"},
                                          {state->is_heading, " heading"}})
            all += is_so ? name : "";
        EXPECT_EQ(all, *told ? " " + std::string(told) : "");
        device->click(box, 0, 0, false);
        EXPECT_EQ(device->has_control_reacted(), has_reacted);
    }
}

TEST_F(WebDeviceTest, DragsAndDrops)
{
    show(R"(<style>div { position:absolute; top:100px; width:80px; height:80px; background:#ccc }</style>
        <div id="cargo" draggable="true" style="left:100px">cargo</div><div id="ship" style="left:500px"></div>
        <script>
            cargo.ondragstart = event => event.dataTransfer.setData("text", "cargo");
            ship.ondragover = event => event.preventDefault();
            ship.ondrop = event => document.title = event.dataTransfer.getData("text");
        </script>)");
    device->click(BoundBox(110, 110, 150, 150), 0, 0, true);
    device->move_over(BoundBox(510, 110, 550, 150), 0, 0);
    device->get_screen();
    device->release();
    EXPECT_TRUE(comes_true([&] { return run("return document.title") == "cargo"; }));
}

// As in lists that are sorted with the mouse: an entry gives way when the pointer has passed its middle.
TEST_F(WebDeviceTest, ShowsThePageTheWholeWayOfADrag)
{
    show(R"(<body><script>
        window.way = [];
        document.onmousemove = event => event.buttons == 1 && way.push(event.clientX);
    </script>)");
    device->click(BoundBox(100, 100, 120, 120), 0, 0, true);
    device->move_over(BoundBox(500, 100, 520, 120), 0, 0);
    device->release();
    EXPECT_GE(device->execute_script("return new Set(way).size").as_integer(), 10);
    EXPECT_GT(device->execute_script("return Math.max(...way)").as_integer(), 510);
    EXPECT_EQ(device->execute_script("return way.pop()").as_integer(), 510);
}

TEST_F(WebDeviceTest, TypesAnyText)
{
    show("<meta charset=utf-8><textarea id=field rows=20 cols=80 autofocus></textarea>");
    BoundBox field(20, 20, 200, 100);
    for (const char* text : {"Příliš žluťoučký kůň, ß€", "😀 👨‍👩‍👧 e\u0301", "two\nlines"}) {
        device->clear_element(field);
        device->type_text({}, text, false);
        EXPECT_EQ(run("return field.value"), text);
    }
    device->hot_key(KeyChain(BaseKey::LEFT_CONTROL) + BaseKey::KEY_A);
    device->key_down(BaseKey::LEFT_SHIFT);
    device->press_key(BaseKey::KEY_X);
    device->reset_modifier_keys();
    device->press_key(BaseKey::KEY_Y);
    EXPECT_EQ(run("return field.value"), "Xy");
    EXPECT_THROW(device->press_key(BaseKey::CAPS_LOCK), ValueError);
}

TEST_F(WebDeviceTest, TypesOnlyWhereTheClickLeads)
{
    show(R"page(<body style="margin:0"><style>
            .row { position:absolute; left:0; width:200px; height:20px } input { width:100px }</style>
        <div class=row style="top:0"><input id=who autofocus></div>
        <div class=row style="top:40px"><input id=shut disabled value=a></div>
        <div class=row style="top:80px"><input id=fixed readonly value=b></div>
        <div class=row style="top:120px">Heading</div>
        <div class=row style="top:160px"><span>&#9742;</span> <input id=phone></div>
        <div class=row style="top:200px" onmousedown="event.preventDefault()">Tool</div>
        <div class=row style="top:240px" tabindex=-1>Dialog</div>
        <div class=row style="top:280px" tabindex=0 onkeydown="textContent += event.key" id=cell>Cell:</div>
        <label class=row style="top:320px">Town <input id=town></label>
        <div class=row style="top:360px" id=host></div>
        <div class=row style="top:400px" aria-disabled=true onmousedown="event.preventDefault()">Country <input tabindex=-1 style="width:2px"></div><script>
            host.attachShadow({mode: 'open'}).innerHTML = '<p contenteditable style="margin:0">Text:</p>';
        </script>)page");
    const auto outcome = [](int top, const std::string& text) {
        const BoundBox place(4, top + 4, 8, top + 12, TarvikCoreElementLabels::INPUT_ELEMENT);
        run("who.focus(); return ''");
        return message_of<RuntimeError>([&] {
            device->click_into(place, place);
            device->type_text({}, text, false);
        });
    };
    constexpr const char* FINE = "nothing was thrown";
    EXPECT_THAT(outcome(40, "x"), testing::HasSubstr("is disabled"));
    EXPECT_THAT(outcome(80, "x"), testing::HasSubstr("is read-only"));
    EXPECT_THAT(outcome(120, "x"), testing::HasSubstr("'Heading' takes no text"));
    EXPECT_THAT(outcome(400, "x"), testing::HasSubstr("is disabled"));
    EXPECT_THAT(outcome(200, "x"), testing::HasSubstr("The click on 'Tool' left the focus"));
    EXPECT_THAT(outcome(240, "x"), testing::HasSubstr("takes no text"));
    for (const auto& [top, text] : {std::pair(0, "Ann"), {160, "12"}, {280, "c"}, {320, "Brno"}, {360, "t"}})
        EXPECT_EQ(outcome(top, text), FINE) << top;
    EXPECT_EQ(run("return [who, shut, fixed, phone, town].map(one => one.value).join() + cell.textContent + "
                  "host.shadowRoot.textContent"),
              "Ann,a,b,12,BrnoCell:cTtext:");

    run("document.activeElement.blur(); return ''");
    EXPECT_THAT(message_of<RuntimeError>([] { device->type_text({}, "lost", false); }),
                testing::HasSubstr("takes no text"));
}

TEST_F(WebDeviceTest, TakesNothingOutOfAFieldForSeveralChoices)
{
    show(R"page(<meta charset=utf-8><body style="margin:0">
        <ul id=all style="margin:0; padding:0; display:flex; list-style:none; font:16px/30px Arial">
        <li id=choice>Green <a id=cross onclick="choice.remove()" style="display:inline-block; width:20px">×</a>
        <li><input id=field style="width:25px"></ul>)page");
    const int x = std::stoi(run("return String(Math.round(cross.getBoundingClientRect().left))"));
    const BoundBox whole(0, 0, x + 60, 30, TarvikCoreElementLabels::INPUT_ELEMENT);
    for (const int left : {x + 2, 5}) { // the cross, and the choice itself
        run("field.value = ''; document.activeElement.blur(); return ''");
        device->click_into(BoundBox(left, 5, left + 10, 25), whole);
        device->type_text({}, "Red", false);
        EXPECT_EQ(run("return all.innerText.trim().slice(0, 5) + field.value"), "GreenRed");
    }
    run("field.remove(); all.tabIndex = 0; all.style.paddingLeft = '8px'; return ''");
    device->click_into(BoundBox(x + 10, 5, x + 20, 25), whole);
    EXPECT_EQ(run("return all.innerText.trim().slice(0, 5) + document.activeElement.id"), "Greenall")
        << "which opens only its list";
}

TEST_F(WebDeviceTest, AddsToTheChoicesOfAFieldForSeveralOrReplacesThem)
{
    const std::string STYLE = "<meta charset=utf-8><body style='margin:0; font:16px/30px Arial'>",
                      DRAWN = STYLE + R"page(
        <div id=all onclick="search.focus()" style="display:flex; border:1px solid; width:400px; height:30px">
        <input id=search role=combobox style="border:0; outline:0; width:60px"></div><input id=other><script>
        const chosen = () => [...all.querySelectorAll('span')];
        const add = name => {
            search.insertAdjacentHTML('beforebegin', `<span>${name}<a style="display:inline-block; width:20px">×</a></span>`);
            chosen().pop().lastChild.onclick = event => event.target.parentElement.remove();
        };
        search.onkeydown = ({key}) => {
            if (key != 'Enter')
                return;
            const former = chosen().find(one => one.firstChild.data == search.value);
            former ? former.remove() : ['Red', 'Green', 'Blue'].includes(search.value) && add(search.value);
            search.value = '';
        };
        add('Green'); add('Blue');
        var held = () => chosen().map(one => one.firstChild.data).join();</script>)page",
                      PLAIN = STYLE + R"page(
        <select id=all multiple size=3 style="width:400px"><option>Red<option selected>Green<option selected>Blue</select>
        <script>var held = () => [...all.selectedOptions].map(one => one.text).join();</script>)page";
    const BoundBox field(0, 0, 400, 30, TarvikCoreElementLabels::INPUT_ELEMENT);
    const auto type = [&](const std::string& text, bool replaces) {
        device->click_into(field, field);
        if (replaces)
            device->replaces_former(text + "\n");
        device->type_line(text, false);
        device->end_line(false, true);
        device->check_kept_text();
    };
    const std::string FINE = "nothing was thrown", NONE = "The list has no entry 'Pink'.";
    for (const std::string& page : {DRAWN, PLAIN})
        for (const auto& [text, replaces, held, fault] :
             {std::tuple("Red", false, "Blue,Green,Red", FINE),
              std::tuple("Green", false, "Blue,Green", FINE), std::tuple("Pink", false, "Blue,Green", NONE),
              std::tuple("Red", true, "Red", FINE), std::tuple("Green", true, "Green", FINE),
              std::tuple("Pink", true, "Blue,Green", NONE)}) {
            SCOPED_TRACE(fmt::format("{} {}", text, replaces));
            show(page);
            EXPECT_EQ(message_of<RuntimeError>([&] { type(text, replaces); }), fault);
            EXPECT_EQ(run("return held().split(',').sort().join()"), held);
        }
    for (const std::string& page : {DRAWN, PLAIN}) {
        show(page);
        device->clear_element(field);
        EXPECT_EQ(run("return held()"), "");
    }

    show(DRAWN);
    run("chosen().forEach(one => one.lastChild.remove()); "
        "all.insertAdjacentHTML('beforebegin', '<select multiple hidden><option selected>Green</select>'); "
        "return ''");
    EXPECT_THAT(message_of<RuntimeError>([&] { type("Red", true); }),
                testing::HasSubstr("choices, which a text does not replace: Green."));
    EXPECT_EQ(run("return chosen().length + search.value"), "2");
}

// Some pages press what has the focus with a blank, lead into their search with a letter, or open a field for
// the rest of the text a moment later.
TEST_F(WebDeviceTest, TypesToThePageOnlyWhatItTakes)
{
    show(R"page(<button id=press>Post</button>
        <div id=mark tabindex=0 style="width:20px"><svg width=16 height=16></svg></div>
        <div id=note tabindex=0 onkeydown="if (event.key == ' ') textContent = 'done'">open</div>
        <div id=page tabindex=0 onkeydown="if (event.key == 's') { event.preventDefault(); search.focus() }">List</div>
        <div id=cell tabindex=0>Cell</div><input id=search><input id=editor><script>
            press.onclick = mark.onkeydown = event => { document.title += event.target.id; };
            cell.onkeydown = event => {
                editor.value = event.key;
                event.preventDefault();
                setTimeout(() => editor.focus(), 50);
            };
        </script>)page");
    const auto fault_in = [](const std::string& id) {
        run("document.getElementById('" + id + "').focus(); return ''");
        return message_of<RuntimeError>([] { device->type_text({}, "some oil", false); });
    };
    EXPECT_THAT(fault_in("press"), testing::HasSubstr("'Post' takes no text. Nothing was typed."));
    EXPECT_THAT(fault_in("mark"), testing::HasSubstr("takes no text. Nothing was typed."));
    EXPECT_THAT(fault_in("note"), testing::HasSubstr("What has the focus takes no text"));
    EXPECT_THAT(fault_in("page"), testing::HasSubstr("The first key is a command of the page"));
    EXPECT_EQ(run("return document.title + note.textContent + search.value"), "open");
    EXPECT_EQ(fault_in("cell"), "nothing was thrown");
    EXPECT_EQ(run("return editor.value"), "some oil");
}

// The last word that shows isn't the end of a long text, and some editors begin lines by themselves.
TEST_F(WebDeviceTest, GoesOnWithATextAsItWasTyped)
{
    show(R"page(<body style="margin:0; font:16px/20px monospace"><a href="#more">Notes</a><br>
        <textarea id=notes rows=3 cols=20 style="position:absolute; left:0; top:40px; border:0; padding:0"></textarea>
        <script>
            notes.value = '- one [a]\n- two\n- three\n- four';
            notes.onkeydown = event => {
                const before = notes.value.slice(0, notes.selectionStart), item = /(^|\n)(- ).+$/.exec(before);
                if (event.key != 'Enter' || !item) return;
                event.preventDefault();
                notes.setRangeText('\n' + item[2], notes.selectionStart, notes.selectionEnd, 'end');
            };
        </script>)page");
    const BoundBox field(0, 40, 180, 100, TarvikCoreElementLabels::TEXT_AREA_ELEMENT), end(66, 44, 68, 56);
    const auto type_lines = [](const std::vector<std::string>& lines) {
        for (const std::string& line : lines) {
            device->end_line(!line.empty(), true);
            if (!line.empty())
                device->type_text({}, line, false);
        }
    };
    device->click_into(end, field);
    device->go_to_end({});
    type_lines({"- five", "six", ""});
    EXPECT_EQ(run("return notes.value"), "- one [a]\n- two\n- three\n- four\n- five\nsix\n");

    const BoundBox link(4, 4, 10, 16);
    EXPECT_THAT(message_of<RuntimeError>([&] { device->click_into(link, link); }),
                testing::HasSubstr("'Notes' is a link"));
    EXPECT_EQ(run("return location.hash"), "");
}

// A number goes before its unit, and the next letter to the place that waits for it. Marked text gives way.
TEST_F(WebDeviceTest, AddsATextToWhatAFieldHolds)
{
    const BoundBox field(0, 0, 200, 30, TarvikCoreElementLabels::INPUT_ELEMENT), begin(6, 10, 8, 20);
    for (const auto& [attributes, typed, held] : std::vector<std::array<std::string, 3>>{
             {"value='12 kg'", "5", "125 kg"},
             {"value='12 kg'", " net", "12 kg net"},
             {"value='12 High St.'", "5", "12 High St.5"},
             {"value='602-1__'", "2", "602-12__"},
             {"value=12 type=number", "5", "125"},
             {"value=12 type=number onclick=select()", "5", "5"},
         }) {
        show("<body style='margin:0'><input id=one style='width:200px; height:30px' " + attributes + ">");
        device->click_into(begin, field);
        device->go_to_end({.is_number = typed == "5"});
        device->type_text({}, typed, false);
        EXPECT_EQ(run("return one.value"), held) << attributes;
    }
}

TEST_F(WebDeviceTest, TellsWhatItHasTyped)
{
    const BoundBox field(0, 0, 200, 30, TarvikCoreElementLabels::INPUT_ELEMENT);
    const auto are_typed = [] {
        device->get_screen();
        const std::vector<Standing> standing = device->get_standing({{5, 10, 9, 20}, {5, 40, 9, 50}});
        return std::pair(standing[0].is_typed, standing[1].is_typed);
    };
    const std::string two_fields = "<body style='margin:0'><style>input { display: block; width: 200px; "
                                   "height: 30px; box-sizing: border-box }"
                                   "</style><input id=search><input value=Prague>";
    show(two_fields);
    device->click_into(field, field);
    device->type_text({}, "Nov", false);
    run("search.value = 'Novak'; return ''"); // completed
    EXPECT_EQ(are_typed(), std::pair(true, false));
    show(two_fields + "<script>search.value = 'Nov'</script>"); // what was found comes on another page
    EXPECT_EQ(are_typed(), std::pair(true, false));
    show(two_fields);
    EXPECT_EQ(are_typed(), std::pair(false, false));
}

// An Enter takes what an editor proposes, but in a text it ends a line. "@an" asks for a name.
TEST_F(WebDeviceTest, KeepsALineFromTheProposalsOfItsEditor)
{
    for (const std::string editor :
         {"<textarea id=text></textarea>", "<div id=text contenteditable></div>"}) {
        show("<body>" + editor + R"(<ul id=names style="position:absolute" hidden><li>Anna</ul><script>
            const written = () => text.value ?? text.innerText;
            text.oninput = () => { names.hidden = !/an$/.test(written()); };
            text.onkeydown = event => {
                if (event.key != 'Enter' || names.hidden) return;
                event.preventDefault();
                document.execCommand('insertText', false, 'na');
            };
        </script>)");
        run("text.focus(); return ''");
        for (const bool goes_on : {true, false, false}) {
            device->type_text({}, goes_on ? "Jan" : "an", false);
            device->end_line(goes_on, true);
        }
        device->type_text({}, "Hi @an", false);
        device->end_line(false, true);
        EXPECT_EQ(run("return written().trim().replace(/\\n+/g, '|')"), "Jan|an|an|Hi @anna") << editor;
    }
}

// An Enter in a field of one line takes a proposal, adds an entry, leads on, or sends the form.
TEST_F(WebDeviceTest, TellsWhatALineBreakHasDone)
{
    show(R"(<form action="about:blank"><input id=name></form><form id=tasks><input id=task></form>
        <input id=topic><input id=guest>
        <script>
            let all = [], proposal = '';
            tasks.onsubmit = event => { event.preventDefault(); all.push(task.value); task.value = ''; };
            topic.oninput = () => setTimeout(() => proposal = topic.value + '!', 300);
            topic.onkeydown = event => { if (event.key == 'Enter') { all.push(proposal); topic.value = ''; } };
            guest.onkeydown = event => { if (event.key == 'Enter') guest.hidden = true; };
        </script>)");
    const auto type_line = [](const std::string& field, const std::string& text, bool may_send = true) {
        run("document.getElementById('" + field + "').focus(); return ''");
        device->type_text({}, text, false);
        return device->end_line(true, may_send);
    };
    EXPECT_EQ(type_line("task", "Milk", false), "");
    EXPECT_EQ(type_line("topic", "Tax"), "");
    EXPECT_EQ(run("return all.join()"), "Milk,Tax!");
    EXPECT_EQ(type_line("guest", "Ann"), line_break::HAS_LEFT);
    EXPECT_EQ(type_line("name", "Ann", false), line_break::WOULD_SEND);
    EXPECT_EQ(run("return document.getElementById('name').value"), "Ann");
    EXPECT_EQ(type_line("name", " Bee"), line_break::HAS_LEFT);
}

TEST_F(WebDeviceTest, FailsWhenAFieldMakesSomethingElseOfAText)
{
    show(R"(<meta charset=utf-8><input id=due type=date>
        <input id=at type=time><input id=month type=month><input id=visit type=datetime-local>
        <select id=country><option>Deutschland<option>Österreich</select>)");
    constexpr const char* FINE = "nothing was thrown";
    const auto fault_of = [](const std::string& field, const std::string& text) {
        run("document.activeElement.blur(); due.value = ''; " + field + ".focus(); return ''");
        return message_of<RuntimeError>([&] { device->type_text({}, text, false); });
    };
    for (const char* date : {"5.02.2027", "2027-02-05", "02/05/2027"}) {
        EXPECT_EQ(fault_of("due", date), FINE);
        EXPECT_EQ(run("return due.value"), "2027-02-05") << date;
    }
    run("due.value = '2026-07-15'; due.focus(); return ''");
    device->press_key(BaseKey::RIGHT_ARROW); // to the day, as a click there would
    device->type_text({}, "08/16/2026", false);
    EXPECT_EQ(run("return due.value"), "2026-08-16");
    const std::tuple<const char*, const char*, const char*> TIMES[] = {
        {"at", "02:30 PM", "14:30"},
        {"month", "November 2026", "2026-11"},
        {"visit", "11/03/2026 02:30 PM", "2026-11-03T14:30"},
        {"visit", "4.11.2026 14:45", "2026-11-04T14:45"},
    };
    for (const auto& [field, text, held] : TIMES) {
        run(std::string(field) + ".focus(); return ''");
        device->press_key(BaseKey::RIGHT_ARROW);
        device->type_text({}, text, false);
        EXPECT_EQ(run("return " + std::string(field) + ".value"), held);
    }
    EXPECT_THAT(fault_of("month", "2026-11"), testing::HasSubstr("Type it as the field shows it"));
    EXPECT_THAT(fault_of("country", "Frankreich"), testing::HasSubstr("no entry 'Frankreich'"));
    EXPECT_THAT(fault_of("due", "31.02.2027"), testing::HasSubstr("Is there such a day?"));
    EXPECT_THAT(fault_of("due", "02/31/2027"), testing::HasSubstr("Is there such a day?"));
    EXPECT_EQ(fault_of("country", "österreich"), FINE);
    EXPECT_EQ(run("return country.value"), "Österreich");
}

// A click opens the list, and each letter would choose another entry, of which the page is told. An Escape
// that closes it isn't one for the form.
TEST_F(WebDeviceTest, ChoosesTheTypedEntryOfAnOpenListAtOnce)
{
    const BoundBox list(4, 4, 190, 26, TarvikCoreElementLabels::INPUT_ELEMENT);
    for (const auto& [entry, fault, changes] : {std::tuple("Süd", "nothing was thrown", "Süd"),
                                                {"Santiago", "nothing was thrown", "Santiago"},
                                                {"Nord", "nothing was thrown", ""},
                                                {"Sofia", "The list has no entry 'Sofia'.", ""},
                                                {"West", "The entry 'West' of the list is disabled.", ""}}) {
        SCOPED_TRACE(entry);
        show(R"(<meta charset=utf-8><body style="margin:0" onkeydown="onkeyup(event);"
                onkeyup="if (event.key == 'Escape') sent.value = 'given up'">
            <form onsubmit="event.preventDefault(); sent.value = 'yes'"><input id=sent type=hidden>
            <select id=stock style="width:200px; height:30px" onchange="document.title += value"><option>Nord<option>Süd<option>Santiago
            <option disabled>West</select><button>Send</button></form>)");
        device->click_into(list, list);
        EXPECT_EQ(message_of<RuntimeError>([&] {
                      device->type_text({}, entry, false);
                      device->press_key(BaseKey::ENTER);
                  }),
                  fault);
        EXPECT_EQ(run("return document.title + sent.value"), changes) << "the Enter belongs to the list";
        EXPECT_EQ(run("return stock.value"), *changes ? changes : "Nord");
    }
}

// Other texts of the page that read like its entries are none.
TEST_F(WebDeviceTest, AddsWhatIsChosenFromAListThatKeepsItsFirstEntry)
{
    show(R"page(<nav style="position:fixed; top:60px"><a href="#Ben">Ben</a> <a href="#Cleo">Cleo</a></nav>
        <select id=member onchange="team.append(value); selectedIndex = 0"><option>Choose<option>Ben<option>Cleo</select>
        <select id=role onchange="team.append('No.'); value = 'Reader'"><option>Reader<option>Owner</select><p id=team>)page");
    const auto outcome = [](const std::string& list, const std::string& entry) {
        run(list + ".focus(); team.innerText = ''; return ''");
        const std::string fault = message_of<RuntimeError>([&] { device->type_text({}, entry, false); });
        return run("return team.innerText + location.hash") +
               (fault == "nothing was thrown" ? "" : "! " + fault);
    };
    EXPECT_EQ(outcome("member", "Cleo"), "Cleo");
    EXPECT_EQ(outcome("role", "Owner"), "No.! The list did not take its entry 'Owner'.");
}

TEST_F(WebDeviceTest, ChoosesAnEntryByItsFirstWordsAndByNoPartOfOne)
{
    show(
        "<select id=station><option>Leeds<option>Frankfurt (Oder)<option>Yorkshire<option>B 120<option>12.5");
    for (const auto& [text, entry] : {std::pair("Frankfurt", "Frankfurt (Oder)"),
                                      {"York", ""},
                                      {"B 12", ""},
                                      {"12", ""},
                                      {"b 120", "B 120"}}) {
        SCOPED_TRACE(text);
        run("station.selectedIndex = 0; station.focus(); return ''");
        const std::string fault = message_of<RuntimeError>([&] { device->type_text({}, text, false); });
        EXPECT_EQ(fault, *entry ? "nothing was thrown" : fmt::format("The list has no entry '{}'.", text));
        EXPECT_EQ(run("return station.value"), *entry ? entry : "Leeds");
    }
}

// Clicks would go through it to the page behind, which may have its colour and width.
TEST_F(WebDeviceTest, ChoosesTheClickedEntryOfWhatTheBrowserDraws)
{
    const std::string PAGE =
        R"(<!DOCTYPE html><meta charset=utf-8><body style="margin:0" onkeydown="onkeyup(event);"
        onkeyup="if (event.key == 'Escape') document.title = 'given up'"><style>select, input { font: 16px sans-serif; width: 200px }</style>
        <select id=stock onchange="document.title += value"><option>Nord<option>Süd<option disabled>West
        <option>Ost<option value=old>Ost</select><input id=day type=date value=2027-03-04>
        <div style="position:absolute; top:30px; width:198px; height:500px; background:#efefef; border:1px solid #767676" onmousedown="document.title = 'behind'"></div>)";
    const BoundBox list(4, 4, 190, 14, TarvikCoreElementLabels::INPUT_ELEMENT),
        calendar(386, 4, 398, 14, TarvikCoreElementLabels::INPUT_ELEMENT);
    const std::string FINE = "nothing was thrown";
    struct
    {
        BoundBox field;
        std::string text;
        double row; // of five
        std::string fault, title;
    } const CASES[] = {
        {list, "Sud", 1, FINE, "Süd"},
        {list, "N0rd", 3, FINE, "Ost"},
        {list, "Ost", 4, FINE, "old"},
        {list, "", 1, FINE, "Süd"},
        {list, "West", 2, "The entry 'West' of the list is disabled.", ""},
        {calendar, "15", 3,
         "What the browser shows for this field takes no click, so it was closed. Type the value into the "
         "field.",
         ""},
    };
    for (const auto& [field, text, row, fault, title] : CASES) {
        SCOPED_TRACE(text);
        show(PAGE);
        const cv::Mat before = device->get_screen().image().clone();
        device->click(field, 0, 0, false);
        cv::Rect shown;
        for (int i = 0; i < 50 && shown.height < 60; ++i)
            shown = cv::boundingRect(
                differing_pixels(before, device->get_screen().image()).rowRange(22, before.rows));
        const int x = shown.x + 20, y = 22 + shown.y + static_cast<int>((row + 0.5) * shown.height / 5);
        BoundBox entry(x, y - 4, x + 20, y + 4, TarvikCoreElementLabels::TEXT_ELEMENT);
        entry.text = text;
        EXPECT_EQ(device->get_standing({entry}).at(0).depth, 0);
        if (text == "N0rd") {
            EXPECT_THROW(device->right_click(entry, 0, 0), RuntimeError);
            EXPECT_EQ(run("return document.title"), "");
            device->click(field, 0, 0, false);
            device->get_screen();
        }
        EXPECT_EQ(message_of<RuntimeError>([&] { device->click(entry, 0, 0, false); }), fault);
        EXPECT_EQ(run("return document.title"), title);
        EXPECT_EQ(run("return String(document.querySelector(':open'))"), "null");
    }
}

// Some pages draw the entries themselves, where each letter leads to the next one that begins with it.
TEST_F(WebDeviceTest, ChoosesTheTypedEntryOfAListThatThePageDraws)
{
    const BoundBox list(24, 24, 210, 46, TarvikCoreElementLabels::INPUT_ELEMENT);
    for (const std::string entry : {"every 5 minutes", "every 7 minutes"}) {
        show(R"(<body style="margin:0"><iframe style="border:0; margin:20px" srcdoc='<body style="margin:0">
            <select id=often style="width:200px; height:30px"><option>never<option>every 5 minutes (old)
            <option>every 3 minutes<option>every 5 minutes</select><ul id=all></ul><script>
            const close = () => { all.innerHTML = ""; often.focus(); };
            often.onmousedown = event => {
                event.preventDefault();
                for (const one of often.options)
                    all.append(Object.assign(document.createElement("a"), {href: "#", innerText: one.text}));
                all.firstChild.focus();
            };
            often.onchange = () => { document.title = often.value; };
            all.onclick = event => { event.preventDefault(); often.value = event.target.innerText; often.onchange(); close(); };
            onkeyup = event => { document.title += event.key; };
            all.onkeydown = event => {
                const entries = [...all.children], next = entries.indexOf(document.activeElement) + 1;
                if (event.key == "Escape")
                    close();
                else if (event.key == "Enter")
                    often.value = document.activeElement.innerText, close();
                else
                    entries.slice(next).find(one => one.innerText.startsWith(event.key))?.focus();
            };</script>'></iframe>)");
        run("return new Promise(done => { const look = () => frames[0].often ? done('') : setTimeout(look, "
            "20); "
            "look(); })");
        device->click_into(list, list);
        const std::string fault = message_of<RuntimeError>([&] {
            device->type_text({}, entry, false);
            device->press_key(BaseKey::ENTER);
        });
        const bool is_there = entry == "every 5 minutes";
        EXPECT_EQ(fault, is_there ? "nothing was thrown" : "The list has no entry 'every 7 minutes'.");
        EXPECT_EQ(run("return frames[0].often.value + frames[0].document.title + frames[0].all.innerText"),
                  is_there ? entry + entry : "never");
    }
}

// An Enter would take whichever entry is marked.
TEST_F(WebDeviceTest, ClicksTheTypedEntryOfAListWhoseFieldTakesNoText)
{
    show(R"page(<body style="margin:0"><div id=land tabindex=0 role=combobox aria-expanded=false
            style="width:200px; height:30px">Austria</div>
        <div id=all role=listbox hidden><p role=option>France<p role=option aria-disabled=true>Germany
            <p role=option>Spain</div><script>
            land.onclick = () => { all.hidden = !all.hidden; land.ariaExpanded = !all.hidden; };
            land.onkeydown = event => { if (event.key == 'Enter') all.firstChild.click(); };
            all.onclick = event => { land.textContent = event.target.textContent.trim(); all.hidden = true; };
        </script>)page");
    const BoundBox list(4, 4, 190, 26, TarvikCoreElementLabels::INPUT_ELEMENT);
    const auto fault_of = [&](const std::string& entry) {
        device->click_into(list, list);
        return message_of<RuntimeError>([&] {
            device->type_line(entry, false);
            device->end_line(false, true);
        });
    };
    for (const auto& [entry, fault] : {std::pair("Italy", "The list has no entry 'Italy'."),
                                       {"Germany", "The entry 'Germany' of the list is disabled."}}) {
        EXPECT_EQ(fault_of(entry), fault);
        device->close_menus();
        EXPECT_EQ(run("return land.textContent + all.hidden"), "Austriatrue");
    }
    EXPECT_EQ(fault_of("Spain"), "nothing was thrown");
    EXPECT_EQ(run("return land.textContent"), "Spain");
}

// Some tell screen readers only of the entries beside the chosen one, where nobody sees them, and draw no
// more than fit. Others tell nothing, and let each letter lead to another entry.
TEST_F(WebDeviceTest, ClicksTheTypedEntryOfListsThatTellOfOtherOnesOrOfNone)
{
    show(
        R"page(<body style="margin:0; font:15px/30px Arial"><input id=month role=combobox aria-controls=copies readonly value=May
            style="display:block; box-sizing:border-box; width:200px; height:30px">
        <div id=front hidden style="position:absolute; left:0; top:30px; width:200px; z-index:1; background:white">
            <div id=copies role=listbox style="height:0; width:0; overflow:hidden"><p role=option>May<p role=option>June</div>
            <div id=view style="height:90px; overflow-y:hidden"><div id=all style="position:relative"></div></div></div>
        <div id=job tabindex=0 style="position:relative; width:200px; margin-top:120px"><span id=chosen>Buyer</span>
            <div id=jobs hidden style="position:absolute; top:30px"><p>Buyer<p>Driver<p>Drummer</div></div>
        <div id=hall tabindex=0 style="width:200px; margin-top:120px">North</div>
        <div id=halls hidden style="position:absolute; left:0; top:330px; width:200px"><p>North<p>South</div><script>
            hall.onclick = () => { halls.hidden = !halls.hidden; };
            halls.onclick = ({target}) => { hall.innerText = target.innerText; halls.hidden = true; };
            const MONTHS = ['January', 'February', 'March', 'April', 'May', 'June', 'July', 'August', 'September', 'October'];
            const draw = () => {
                const first = Math.floor(view.scrollTop / 30);
                all.style.height = 30 * MONTHS.length + 'px';
                all.innerHTML = MONTHS.slice(first, first + 4).map((name, row) =>
                    `<div style="position:absolute; top:${30 * (first + row)}px${name == 'July' ? '; cursor:not-allowed' : ''}">${name}</div>`).join('');
            };
            view.onscroll = draw;
            month.onclick = () => { front.hidden = !front.hidden; draw(); };
            all.onclick = ({target}) => { if (!target.style.cursor) { month.value = target.innerText; front.hidden = true; } };
            const names = [...jobs.children].map(one => one.innerText);
            job.onclick = ({target}) => { if (target.localName == 'p') chosen.innerText = target.innerText; jobs.hidden = !jobs.hidden; };
            job.onkeydown = ({key}) => { chosen.innerText = ['Buyer', 'Driver', 'Drummer'].find(one => one.toLowerCase().includes(key)) ?? chosen.innerText; };
        </script>)page");
    const BoundBox month(4, 4, 190, 26, TarvikCoreElementLabels::INPUT_ELEMENT),
        job(4, 154, 190, 176, TarvikCoreElementLabels::INPUT_ELEMENT),
        hall(4, 304, 190, 326, TarvikCoreElementLabels::INPUT_ELEMENT);
    const auto outcome = [&](const BoundBox& list, const std::string& entry, bool has_enter) {
        device->click_into(list, list);
        const std::string fault = message_of<RuntimeError>([&] {
            if (!has_enter)
                return device->type_text({}, entry, false);
            device->type_line(entry, false);
            device->end_line(false, true);
        });
        run("front.hidden = jobs.hidden = halls.hidden = true; return ''");
        return run("return month.value + ' ' + chosen.innerText") +
               (fault == "nothing was thrown" ? "" : "! " + fault);
    };
    EXPECT_EQ(outcome(month, "June", true), "June Buyer");
    EXPECT_EQ(outcome(month, "October", true), "October Buyer");
    EXPECT_EQ(outcome(month, "January", true), "January Buyer");
    EXPECT_EQ(outcome(month, "July", true), "January Buyer! The entry 'July' of the list is disabled.");
    EXPECT_EQ(outcome(month, "Mai", true), "January Buyer! The list has no entry 'Mai'.");
    EXPECT_EQ(outcome(job, "Driver", true), "January Driver");
    EXPECT_EQ(outcome(job, "Drummer", false), "January Drummer");
    EXPECT_EQ(outcome(job, "Cook", true), "January Drummer! The list has no entry 'Cook'.");
    EXPECT_EQ(outcome(hall, "West", true), "January Drummer! The list has no entry 'West'.");
    EXPECT_EQ(outcome(hall, "South", true), "January Drummer");
    EXPECT_EQ(run("return hall.innerText"), "South") << "whose list is drawn elsewhere on the page";
}

// What component libraries make of a text shows when their field is left, and their lists choose no entry by
// an Enter that was not highlighted before.
TEST_F(WebDeviceTest, FailsWhereAFieldKeepsSomethingElseThanWasTyped)
{
    show(R"(<meta charset=utf-8><input id=city role=combobox aria-autocomplete=list aria-controls=cities>
        <ul id=cities role=listbox hidden></ul><input id=free role=combobox aria-autocomplete=list>
        <input id=count role=spinbutton><input id=born><input id=due role=combobox aria-haspopup=dialog><div style="position: relative"><input id=unit>
        <ul id=units role=listbox hidden style="position: absolute; margin: 0"><li><a>Piece</a><li><a>Create...</a></ul></div>
        <div style="position: relative; margin-top: 80px"><input id=town><div id=towns hidden style="position: absolute"><p>Bergen<p>Bern</div></div><script>
        town.oninput = () => { towns.hidden = false; };
        towns.onclick = event => { town.value = event.target.innerText + ' (Norway)'; towns.hidden = true; town.focus(); };
        let kept = '';
        unit.oninput = () => { units.hidden = false; };
        units.onclick = event => { unit.value = event.target.innerText + ' (pcs)'; units.hidden = true; unit.focus(); };
        city.oninput = () => {
            const found = ['Neustadt', 'Neu', 'Zürich'].filter(one => one.startsWith(city.value));
            cities.innerHTML = found.map(one => `<li role=option>${one}</li>`).join('');
            cities.hidden = !found.length;
        };
        cities.onmousedown = event => event.preventDefault();
        cities.onclick = event => { city.value = kept = event.target.innerText; cities.hidden = true; };
        city.onblur = () => { city.value = kept; cities.hidden = true; };
        count.onblur = () => { count.value = Math.min(parseFloat(count.value), 99); };
        born.onblur = due.onblur = ({target}) => {
            const [day, month, year] = target.value.split('.');
            target.value = month > 12 ? '01.01.2001' : `${year}-${month.padStart(2, 0)}-${day.padStart(2, 0)}`;
        };</script>)");
    const std::tuple<const char*, std::string, std::string, std::string> CASES[] = {
        {"city", "Neu\n", "", "Neu"},
        {"city", "Zürich\n", "", "Zürich"},
        {"city", "Bern\n", "The list has no entry 'Bern'.", "Zürich"},
        {"city", "Zür", "", "Zür"}, // somebody may choose its entry next
        {"free", "any words\n", "", "any words"},
        {"unit", "Piece\n", "", "Piece (pcs)"},      // only its place tells whose list that is
        {"town", "Bergen\n", "", "Bergen (Norway)"}, // and of this one, that it is a list
        {"count", "25", "", "25"},
        {"count", "250", "The field made '99' of '250'.", "99"},
        {"count", "12,50", "The field made '12' of '12,50'.", "12"},
        {"born", "3.4.1980", "", "1980-04-03"},
        {"born", "04.13.1980",
         "The field made '01.01.2001' of '04.13.1980'. Type the date as the field shows it.", "01.01.2001"},
        {"due", "15.13.2027",
         "The field made '01.01.2001' of '15.13.2027'. Type the date as the field shows it.", "01.01.2001"},
        {"due", "15.7.2027", "", "2027-07-15"},
    };
    for (const auto& [field, text, fault, held] : CASES) {
        run(std::string(field) + ".focus(); " + field + ".select(); return ''");
        const bool has_enter = text.ends_with('\n');
        const std::string told = message_of<RuntimeError>([&] {
            device->type_text({}, text.substr(0, text.size() - has_enter), false);
            if (has_enter)
                device->end_line(false, true);
            device->check_kept_text();
        });
        EXPECT_EQ(told, fault.empty() ? "nothing was thrown" : fault) << text;
        EXPECT_EQ(run(std::string("return ") + field + ".value"), held) << text;
        EXPECT_EQ(run("return document.activeElement.id"), field) << text;
    }
}

// Some libraries hide a list of the page and draw it anew, and tell nobody of either.
TEST_F(WebDeviceTest, FailsWhereTheListBehindASearchHasTakenNothing)
{
    show(R"(<select id=client style="display: none"><option>Weber<option>Novák</select>
        <div><div><input id=search></div><div id=all style="position: absolute"><p>Weber<p>Novák</div></div>
        <select style="display: none"><option>Ohio<option>Utah</select><div><input id=region></div>
        <select id=year style="opacity: 0; width: 1px"><option>2026<option>2027</select>
        <div><div id=shown style="position: fixed; left: 0; top: 300px; width: 200px; height: 30px">2026</div></div>
        <div id=years role=listbox hidden style="position: fixed; left: 0; top: 330px"><input id=sought><p role=option>2026<p role=option>2027</div><script>
        shown.onclick = () => { years.hidden = !years.hidden; sought.value = ''; sought.focus(); };
        years.onclick = ({target}) => { if (target.role) year.value = target.innerText, years.hidden = true; };
        all.onclick = ({target}) => { client.value = target.innerText; };
        search.onkeydown = ({key}) => {
            const found = [...client.options].find(one => one.text[0] == search.value[0]);
            if (key == 'Enter' && found)
                client.value = found.text, search.value = '';
        };</script>)");
    for (const auto& [text, fault, chosen] : {std::tuple("Novak", "nothing was thrown", "Novák"),
                                              {"Durand", "The list has no entry 'Durand'.", "Novák"},
                                              {"Weber", "nothing was thrown", "Weber"}}) {
        run("search.value = ''; search.focus(); return ''");
        EXPECT_EQ(message_of<RuntimeError>([&] {
                      device->type_text({}, text, false);
                      device->end_line(false, true);
                      device->check_kept_text();
                  }),
                  fault);
        EXPECT_EQ(run("return client.value"), chosen);
    }
    const BoundBox years(4, 304, 190, 326, TarvikCoreElementLabels::INPUT_ELEMENT);
    for (const auto& [text, fault] :
         {std::pair("2029", "The list has no entry '2029'."), {"2027", "nothing was thrown"}}) {
        run("years.hidden = true; return ''");
        device->click_into(years, years);
        EXPECT_EQ(message_of<RuntimeError>([&] {
                      device->type_line(text, false);
                      device->end_line(false, true);
                      device->check_kept_text();
                  }),
                  fault)
            << "of a list that opens elsewhere on the page";
    }
    EXPECT_EQ(run("return year.value"), "2027");
    run("region.focus(); return ''");
    device->type_text({}, "Tyrol", false);
    device->end_line(false, true);
    EXPECT_NO_THROW(device->check_kept_text()) << "a field that shows in place of a list";
}

// Letters would go into the middle of the former entry. A text that is searched for may go on.
TEST_F(WebDeviceTest, TypesTheEntryOfAListInPlaceOfTheFormerOne)
{
    show(R"(<div role=combobox><input id=zone aria-autocomplete=both value=Paris><button>v</button></div>
        <div><input id=words role=combobox aria-autocomplete=list value=red></div><script>
        zone.oninput = zone.onblur = () => { zone.ariaInvalid = String(!['Paris', 'Berlin'].includes(zone.value)); };
        </script>)");
    const auto outcome = [](const std::string& field, const std::string& text) {
        run(field + ".focus(); " + field + ".setSelectionRange(3, 3); return ''");
        const std::string fault = message_of<RuntimeError>([&] {
            device->type_line(text, false);
            device->end_line(false, true);
            device->check_kept_text();
        });
        return run("return " + field + ".value") + (fault == "nothing was thrown" ? "" : "! " + fault);
    };
    EXPECT_EQ(outcome("zone", "Berlin"), "Berlin");
    EXPECT_EQ(outcome("zone", "Mars"), "Mars! The list has no entry 'Mars'.");
    EXPECT_EQ(outcome("words", "der"), "redder");
}

// The browser of a robot speaks English, whatever its users and their pages do.
TEST_F(WebDeviceTest, TypesAmountsIntoFieldsForNumbersAsPeopleWriteThem)
{
    show(
        R"page(<meta charset=utf-8><input id=price type=number step=0.01><input id=weight type=number step=any>
        <div lang=de><input id=preis type=number step=any></div><div lang=en_GB><input id=rate type=number></div>
        <input id=most type=number onchange="value = Math.min(value, 1000)">)page");
    const auto outcome = [](const std::string& field, const std::string& text, bool secret = false) {
        run("document.activeElement.blur(); " + field + ".value = ''; " + field + ".focus(); return ''");
        const std::string fault = message_of<RuntimeError>([&] { device->type_text({}, text, secret); });
        const std::string held = run("return " + field + ".value");
        return fault == "nothing was thrown" ? held : held + "! " + fault;
    };
    const std::tuple<const char*, const char*, const char*> CASES[] = {
        {"price", "2895,30", "2895.30"},
        {"price", "-2.895,30 €", "-2895.30"},
        {"price", "EUR 1 234,56", "1234.56"},
        {"price", "CHF 1’234.50", "1234.50"},
        {"price", "1,234.50", "1234.50"},
        {"price", "1.234.567", "1234567"},
        {"price", "12,50-", "-12.50"},
        {"price", "12,-", "12"},
        {"price", "012,50", "12.50"},
        {"price", "0,125", "0.125"},
        {"price", ",5", ".5"},
        {"price", "12 kg", "12"},
        {"price", "01067", "01067"},
        {"price", "", ""},
        {"price", "1,250", "1250"},
        {"price", "1.234", "! '1.234' can be read in two ways. Type 1234 or 1.2340 instead."},
        {"weight", "1.234", "1.234"},
        {"preis", "1.234", "! '1.234' can be read in two ways. Type 1234 or 1.2340 instead."},
        {"preis", "1,234", "! '1,234' can be read in two ways. Type 1234 or 1.2340 instead."},
        {"preis", "1.2340", "1.2340"},
        {"rate", "1.234", "1.234"},
        {"price", "siehe Anhang", "! The field takes numbers, and 'siehe Anhang' is none."},
        {"price", "(12,50)",
         "1250! The field made '1250' of '(12,50)'. Type the number with as many decimals as "
         "the field shows."},
    };
    for (const auto& [field, text, expected] : CASES)
        EXPECT_EQ(outcome(field, text), expected) << field << " " << text;
    EXPECT_EQ(outcome("price", "2.895,30", true), "2895.30");
    EXPECT_THAT(outcome("preis", "1.234", true), testing::Not(testing::HasSubstr("234")));

    for (const BaseKey key : {BaseKey::TAB, BaseKey::ENTER})
        for (const std::string field : {"price", "most"}) {
            run(field + ".value = ''; " + field + ".focus(); return ''");
            device->type_text({}, "2.895,30 €", false);
            EXPECT_THAT(message_of<RuntimeError>([&] { device->press_key(key); }),
                        testing::HasSubstr(field == "price" ? "nothing" : "made '1000' of '2.895,30 €'"));
        }
    run("price.value = 5; price.focus(); price.select(); return ''");
    device->clear_element({});
    EXPECT_THROW(device->type_text({}, "siehe Anhang", false), RuntimeError);
    EXPECT_EQ(run("return price.value"), "5") << "nothing is lost";
    device->press_key(BaseKey::END);
    device->type_text({}, ",25", false);
    EXPECT_EQ(run("return price.value"), "5.25") << "behind what stands there";
}

TEST_F(WebDeviceTest, FailsWhenAFieldLosesSomeOfWhatIsTyped)
{
    show(R"(<meta charset=utf-8><input id=field><input id=next><input id=full value=1212 maxlength=6>
        <input id=short maxlength=10><input id=digits><input id=plain><input id=more value=12><input id=phone type=tel><input id=amount><input id=cents>
        <input id=upper><input id=iban><input id=world type=tel><input id=scanned><input id=choice><div><input id=tags><div id=chips></div></div><input id=most><li id=item value=3 tabindex=0>
        <input id=code1 maxlength=1><input id=code2 maxlength=1><input id=code3 maxlength=1>
        <div style="position:relative; height:30px"><textarea id=hidden style="position:absolute; opacity:0"></textarea>
            <p id=drawn style="position:absolute; inset:0; margin:0; background:#eee"></div>
        <script>
            const on = (field, change) => field.oninput = () => field.value = change(field.value);
            on(digits, text => text.replace(/\D/g, ''));
            for (const one of [plain, more]) on(one, text => text.replace(/[-.@]/g, ''));
            on(phone, text => text.replace(/\D/g, '').replace(/^(\d{3})(\d{1,3})/, '($1) $2').replace(/ (\d{3})(\d)/, ' $1-$2'));
            on(amount, text => text.replace(/,/g, '').replace(/\B(?=(\d{3})+(?!\d))/g, ','));
            on(cents, text => (text.replace(/\D/g, '') / 100).toFixed(2));
            on(upper, text => text.toUpperCase());
            on(iban, text => text.replace(/ /g, '').replace(/(.{4})(?=.)/g, '$1 '));
            on(world, text => '+49' + text.replace(/^(\+49|0)/, ''));
            on(hidden, text => { drawn.textContent += text; return ''; });
            on(scanned, text => text.length == 5 ? '' : text);
            item.onkeydown = event => { event.target == item && event.preventDefault(); };
            for (const code of [code1, code2, code3]) code.oninput = () => code.nextElementSibling.focus();
            most.onchange = () => most.value = Math.min(most.value, 1000);
            choice.onblur = () => choice.value = '';
            tags.onblur = () => { chips.textContent += tags.value; tags.value = ''; };
        </script>)");
    constexpr const char* FINE = "nothing was thrown";
    const auto fault_of = [](const std::string& field, const std::string& text, bool secret = false) {
        run("document.activeElement.blur(); " + field + ".focus(); return ''");
        return message_of<RuntimeError>([&] { device->type_text({}, text, secret); });
    };
    const std::tuple<const char*, const char*, const char*> FAULTS[] = {
        {"short", "Bremer Strasse 5",
         "holds at most 10 characters, and what was typed is longer: 'Bremer Str' is left"},
        {"full", "1299", "at most 6 characters"},
        {"digits", "abc", "made '' of 'abc'."},
        {"digits", "31.12.2027", "made '31122027' of '31.12.2027'."},
        {"plain", "0.125", "made '0125' of '0.125'."},
        {"plain", "A-7", "of 'A-7'."},
        {"more", "-5", "made '125' of '-5'."},
        {"cents", "1250", "made '12.50' of '1250'. Type the number with as many decimals"},
    };
    for (const auto& [field, text, fault] : FAULTS)
        EXPECT_THAT(fault_of(field, text), testing::HasSubstr(fault)) << field;
    run("cents.value = short.value = ''; return ''");
    const std::tuple<const char*, const char*, const char*> TAKEN[] = {
        {"short", "Bremen\r", "Bremen"},
        {"phone", "5551234567", "(555) 123-4567"},
        {"amount", "1234567", "1,234,567"},
        {"cents", "12.50", "12.50"},
        {"upper", "de 12-x", "DE 12-X"},
        {"iban", "DE89370400440532013000", "DE89 3704 0044 0532 0130 00"},
        {"world", "0170123456", "+49170123456"},
        {"scanned", "40015", ""},
        {"code1", "123", "1"},
        {"item", "x", "3"},
        {"hidden", "print(1)", ""},
        {"field", "01067", "01067"},
        {"field", " Dresden", "01067 Dresden"},
    };
    for (const auto& [field, text, held] : TAKEN) {
        EXPECT_EQ(fault_of(field, text), FINE) << field;
        EXPECT_EQ(run(std::string("return String(") + field + ".value)"), held);
    }
    EXPECT_EQ(run("return drawn.textContent + code3.value"), "print(1)3");

    run("short.value = ''; return ''");
    for (const char* text : {"correct horse battery", "x"}) // the second one stands behind the first
        EXPECT_THAT(
            fault_of("short", text, text != std::string("x")),
            testing::AllOf(testing::Not(testing::HasSubstr("correct")), testing::HasSubstr("10 characters")));

    run("next.type = 'number'; next.focus(); return ''");
    for (const char* letter : {"-", "1", "2", ".", "5"}) // as with a pause between the letters
        EXPECT_NO_THROW(device->type_keys({}, letter, false));
    run("short.value = ''; short.focus(); return ''");
    EXPECT_THAT(message_of<RuntimeError>([] {
                    for (const char letter : std::string("01234567890"))
                        device->type_keys({}, std::string(1, letter), false);
                }),
                testing::HasSubstr("'0123456789' is left of '01234567890'"));
    EXPECT_EQ(fault_of("tags", "urgent"), FINE);
    EXPECT_NO_THROW(device->press_key(BaseKey::TAB));
    for (const BaseKey key : {BaseKey::TAB, BaseKey::ENTER}) {
        run("most.value = ''; return ''");
        EXPECT_EQ(fault_of("most", "5000"), FINE);
        EXPECT_THAT(message_of<RuntimeError>([&] { device->press_key(key); }),
                    testing::HasSubstr("made '1000' of '5000'"));
    }
    EXPECT_EQ(fault_of("choice", "Atlantis"), FINE);
    EXPECT_THAT(message_of<RuntimeError>([] { device->press_key(BaseKey::TAB); }),
                testing::HasSubstr("made '' of 'Atlantis'"));
}

TEST_F(WebDeviceTest, ShowsEachChangeAndNothingElse)
{
    show(R"(<body style="background:#000"><script>
        const shade = n => { document.body.style.background = `rgb(${n},${n},${n})`; return ""; };
        const flicker = n => { shade(n); if (n < 200) setTimeout(flicker, n % 7 * 5, n + 1); return ""; };
    </script>)");
    auto shade = [](const Screen& screen) {
        return static_cast<int>(screen.image().at<cv::Vec3b>(300, 300)[0]);
    };
    for (int i = 1; i < 5; ++i) {
        run("return shade(" + std::to_string(i * 10) + ")");
        EXPECT_EQ(shade(device->get_screen()), i * 10) << "the first screen after a command shows its effect";
    }

    run("return flicker(100)");
    int last = 0;
    EXPECT_TRUE(comes_true([&] {
        int now = shade(device->get_screen());
        EXPECT_GE(now, last) << "time does not run back";
        return (last = now) == 200;
    }));

    tarvik_sleep(0.3);
    Screen still = device->get_screen();
    EXPECT_TRUE(comes_true([&] { return device->get_screen().image().data == still.image().data; }));
    still = device->get_screen();
    for (int i = 0; i < 50; ++i)
        EXPECT_EQ(device->get_screen().image().data, still.image().data) << "a still page costs nothing";
}

TEST_F(WebDeviceTest, WorksInTabs)
{
    show("<title>first</title>");
    EXPECT_EQ(device->open_new_tab(), 1);
    EXPECT_EQ(device->open_new_tab(), 2);
    EXPECT_EQ(device->get_tab_id(), 0);
    EXPECT_EQ(run("return document.title + document.visibilityState"), "firstvisible");
    device->switch_tab(1);
    show(MARKED_PAGE);
    find_mark(device->get_screen());
    try {
        device->switch_tab(3);
        FAIL();
    } catch (const ValueError& error) {
        EXPECT_EQ(error.message(), "Tab with ID - 3 is not available. Available tabs: [0, 1, 2]");
    }
    EXPECT_EQ(device->get_tab_id(), 1);
    device->switch_tab(2);
    device->close_tab();
    EXPECT_EQ(device->get_tab_id(), 1);
    find_mark(device->get_screen());

    device->execute_script("setTimeout(window.close, 100)"); // as the window of a login does
    EXPECT_TRUE(comes_true([&] { return device->get_screen().width() > 0 && device->get_tab_id() == 0; }));
    EXPECT_EQ(run("return document.title"), "first");
    device->close_tab();
    EXPECT_EQ(device->get_current_website(), "about:blank");
    EXPECT_EQ(device->get_tab_id(), 0);
}

TEST_F(WebDeviceTest, GetsOverMessagesOfAPage)
{
    show(MARKED_PAGE);
    device->execute_script("mark.onclick = () => { events += confirm('Really?') ? 'yes' : 'no' }");
    BoundBox mark = find_mark(device->get_screen());
    for (int i = 0; i < 2; ++i)
        device->click(mark, 0, 0, false);
    EXPECT_EQ(find_mark(device->get_screen()), mark);
    EXPECT_EQ(run("return events"), "mousedown mouseup nomousedown mouseup no");
}

TEST_F(WebDeviceTest, LosesNothingToMessagesOfAPage)
{
    show(R"page(<input id="field" oninput="if (value.length == 5) alert('five\nletters')">
        <script>field.focus(); let clicks = 0; onclick = () => ++clicks;</script>)page");
    RecordingHandler log;
    device->type_text({}, "hello world", false);
    EXPECT_EQ(run("return field.value"), "hello world");
    device->get_screen();
    EXPECT_THAT(log.messages(),
                testing::Contains("A message of the page was closed as with Cancel: 'five\\nletters'"));

    run("return '' + setInterval(() => alert('again'), 5)");
    for (int i = 0; i < 50; ++i)
        device->click(BoundBox(300, 300, 310, 310), 0, 0, false);
    EXPECT_EQ(run("return '' + clicks"), "50");
}

// Chromium leaves a picture without an answer when its page goes away meanwhile.
TEST_F(WebDeviceTest, KeepsLookingWhileAPageGoesAway)
{
    testing_support::ScriptedServer server;
    server.answer("/next", {{.body = "<body style='background:#00f'>", .headers = HTML}});
    for (int delay = 0; delay < 200; delay += 40) {
        server.answer("/start", {{.body = fmt::format(R"(<body style='background:#fff'><script>
            onunload = () => {{}};
            onclick = () => setTimeout(() => location.href = '/next', {});</script>)",
                                                      delay),
                                  .headers = HTML}});
        device->open_website(server.url("/start"));
        device->get_screen();
        device->click(BoundBox(300, 300, 310, 310), 0, 0, false);
        EXPECT_TRUE(comes_true([&] {
            double start = monotonic_time();
            cv::Vec3b color = device->get_screen().image().at<cv::Vec3b>(300, 300);
            EXPECT_LT(monotonic_time() - start, 8);
            return color == cv::Vec3b(255, 0, 0);
        })) << delay;
    }
}

TEST_F(WebDeviceTest, ShowsPagesOnceTheyAreLoaded)
{
    testing_support::ScriptedServer server;
    server.answer("/start", {{.body = "<a href='/slow' style='font-size:99px'>slow</a>", .headers = HTML}});
    server.answer("/slow", {{.body = "<body style='background:#f00'>" + std::string(100'000, ' ') +
                                     "<script>document.body.style.background = '#00f'</script>",
                             .headers = HTML,
                             .pause = 1}});
    device->open_website(server.url("/start"));
    device->click(BoundBox(50, 50, 60, 60), 0, 0, false);
    EXPECT_TRUE(comes_true([&] {
        cv::Vec3b color = device->get_screen().image().at<cv::Vec3b>(300, 300);
        EXPECT_NE(color, cv::Vec3b(0, 0, 255)) << "only its first half was there";
        return color == cv::Vec3b(255, 0, 0);
    }));
}

TEST_F(WebDeviceTest, NamesAPageThatHangsAndFreesTheBrowser)
{
    testing_support::ScriptedServer server;
    server.answer("/busy", {{.body = "<body onclick='while (true);'>", .headers = HTML}});
    device->open_website(server.url("/busy"));
    Screen before = device->get_screen();
    RecordingHandler log;
    {
        FastTime time(100);
        EXPECT_EQ(
            message_of<TimeoutError>([&] { device->click(BoundBox(300, 300, 310, 310), 0, 0, false); }),
            fmt::format("The page '{}' did not answer for 300 seconds. The script that held it was stopped.",
                        server.url("/busy")));
    }
    EXPECT_THAT(log.messages(), testing::Contains(testing::HasSubstr("/busy' does not answer. Waiting")));
    EXPECT_EQ(device->get_screen(), before);

    device->execute_script("setTimeout(() => { while (true); }, 500)");
    tarvik_sleep(1);
    EXPECT_EQ(device->get_screen(), before) << "nothing changes on it";
    FastTime time(100);
    EXPECT_THROW(device->execute_script("return 1"), TimeoutError);
    EXPECT_EQ(run("return 'free'"), "free");
}

TEST(WebDevice, LeavesAPageThatHangs)
{
    BrowserFamily family;
    WebDevice device("web-1", {.browser_settings = NO_WINDOW});
    device.start();
    device.open_website(address_of("<title>old</title>"));
    device.execute_script("setTimeout(() => { while (true); }, 500)");
    tarvik_sleep(1);
    const double start = monotonic_time();
    device.open_website(address_of("<title>new</title>"));
    EXPECT_LT(monotonic_time() - start, 60);
    EXPECT_EQ(device.execute_script("return document.title").as_text(), "new");

    output_of(fmt::format("pkill -STOP -g {} -f type=renderer", getpgid(family.members().at(0))));
    {
        FastTime time(10);
        EXPECT_THROW(device.open_website(address_of("<title>newer</title>")), ConnectionError);
    }
    EXPECT_FALSE(device.is_running()) << "so the robot starts another browser";
    device.close();
    EXPECT_TRUE(family.is_gone());
}

TEST(DriverProgram, ListensToNoOtherUser)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "needs another user";
    const DriverProgram driver("chromedriver");
    const std::string ask = "curl -s -m 5 " + driver.url() + "/status";
    EXPECT_THAT(output_of(ask), testing::HasSubstr("ready"));
    EXPECT_EQ(output_of("setpriv --reuid=65534 --regid=65534 --clear-groups " + ask), "");
}

TEST_F(WebDeviceTest, ScrollsByWheelSteps)
{
    show(MARKED_PAGE);
    device->scroll_down(3);
    device->scroll_up(1);
    EXPECT_EQ(device->execute_script("return scrollY").as_integer(), 106);
}

TEST_F(WebDeviceTest, ScrollsWhatIsBelowThePointerAndChangesNoNumber)
{
    show(R"(<body style="margin:0; height:5000px">
        <div id=list style="height:100px; overflow:auto"><div style="height:900px"></div></div>
        <input id=number type=number value=5 style="position:absolute; top:200px; left:0; width:100px; height:30px">
        <script>document.body.onwheel = () => {}</script>)");
    device->move_over(BoundBox(10, 10, 50, 50), 0, 0);
    device->scroll_down(2);
    EXPECT_EQ(run("return list.scrollTop + ' ' + scrollY"), "106 0");

    device->type_text(BoundBox(0, 200, 50, 230, TarvikCoreElementLabels::INPUT_ELEMENT), "7", false);
    device->scroll_down(2);
    EXPECT_EQ(run("return number.value + ' ' + scrollY"), "57 106");
}

TEST(WebDevice, ClicksOnZoomedPagesOfDenseDisplays)
{
    ValueMap preferences{{"partition", ValueMap{{"default_zoom_level", ValueMap{{"x", 2.2239}}}}}}; // 150 %
    WebDevice device(
        "web-1",
        {.browser_settings = {"--headless", "--window-size=1920,1080", "--force-device-scale-factor=2"},
         .desired_capabilities = {{"goog:chromeOptions", ValueMap{{"prefs", preferences}}}}});
    device.start();
    device.open_website(address_of(MARKED_PAGE));
    BoundBox mark = find_mark(device.get_screen());
    EXPECT_EQ(mark, BoundBox(2100, 900, 2118, 918));
    device.click(mark, 0, 0, false);
    EXPECT_EQ(device.execute_script("return events").as_text(), "mousedown mouseup ");
}

TEST(WebDevice, TellsThatAPageNeverLoads)
{
    FileDescriptor silent(socket(AF_INET, SOCK_STREAM, 0)); // accepts connections and never answers
    listen(silent.number(), 5);
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(silent.number(), reinterpret_cast<sockaddr*>(&address), &size);
    std::string page = fmt::format("http://127.0.0.1:{}/", ntohs(address.sin_port));

    WebDeviceSpecs specs{.browser_settings = NO_WINDOW,
                         .desired_capabilities = {{"timeouts", ValueMap{{"pageLoad", 2000}}}}};
    WebDevice device("web-1", specs);
    device.start();
    try {
        device.open_website(page);
        FAIL();
    } catch (const TimeoutError& error) {
        EXPECT_EQ(error.message(), "The page did not load in time.");
    }
    EXPECT_GT(device.get_screen().width(), 0);
    EXPECT_THROW(device.open_website("no address"), ValueError);

    specs.start_page = page;
    EXPECT_THROW(WebDevice("web-2", specs).start(), TimeoutError);
}

TEST_F(WebDeviceTest, TellsThatAPageCannotBeHad)
{
    const std::pair<std::string, std::string> PAGES[] = {
        {"file:///no/such/page.html", "ERR_FILE_NOT_FOUND"},
        {"http://no.such.host.invalid/", "ERR_NAME_NOT_RESOLVED"},
    };
    for (const auto& [page, reason] : PAGES) {
        EXPECT_EQ(message_of<RuntimeError>([&] { device->open_website(page); }),
                  fmt::format("The browser cannot open '{}': {}", page, reason));
        EXPECT_NO_THROW(device->open_website("data:application/octet-stream,x"))
            << "a download shows no page";
    }
}

TEST(WebDevice, TakesItsWholeFamilyAlong)
{
    BrowserFamily family;
    WebDevice device("web-1", {.browser_settings = NO_WINDOW});
    device.start();
    EXPECT_GT(family.members().size(), 3u);
    device.close();
    EXPECT_TRUE(family.is_gone());
    EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1) << "a dead process is left";
    EXPECT_FALSE(device.is_running());

    device.start();
    for (int process : family.members())
        kill(process, SIGKILL);
    EXPECT_ANY_THROW(device.get_screen());
    EXPECT_FALSE(device.is_running());
    device.close();
    EXPECT_TRUE(family.is_gone());

    device.start();
    for (int process : family.members_and_guards())
        kill(process, SIGTERM); // as when a service is stopped
    device.close();
    EXPECT_TRUE(family.is_gone());
}

TEST(WebDevice, StartsWhereverTemporaryFilesGo)
{
    TemporaryFolder folder;
    const std::filesystem::path deep = folder.path() / std::string(100, 'x');
    create_directory(deep);
    setenv("TMPDIR", deep.c_str(), 1);
    WebDevice device("web-1", {.browser_settings = NO_WINDOW});
    device.start();
    unsetenv("TMPDIR");
    EXPECT_GT(device.get_screen().width(), 0);
    device.close();
}

TEST(WebDevice, ComesToAnEndWhateverHangs)
{
    BrowserFamily family;
    WebDevice device("web-1", {.browser_settings = NO_WINDOW});
    enum Hanging
    {
        BROWSER,
        DRIVER_TOO,
        GUARD_TOO
    };
    for (Hanging hanging : {BROWSER, DRIVER_TOO, GUARD_TOO}) {
        device.start();
        const int driver = getpgid(family.members().at(0)); // the browser's own guards are in other groups
        for (int process : hanging == GUARD_TOO ? family.members_and_guards() : family.members())
            if (getpgid(process) == driver || !std::ranges::count(family.members(), process))
                if (hanging != BROWSER || process != driver)
                    kill(process, SIGSTOP);
        {
            FastTime time(10);
            EXPECT_THROW(device.get_current_website(), ConnectionError);
        }
        EXPECT_FALSE(device.is_running());
        device.close();
        EXPECT_TRUE(family.is_gone());
    }
}

TEST(WebDevice, LeavesTheBrowserOpenOnRequest)
{
    BrowserFamily family;
    {
        WebDevice device("web-1", {.browser_settings = NO_WINDOW, .keep_alive = true});
        device.start();
        device.close();
        EXPECT_TRUE(device.is_running());
        EXPECT_GT(device.get_screen().width(), 0);
    }
    tarvik_sleep(0.5);
    EXPECT_FALSE(family.members().empty());
    for (int process : family.members())
        kill(process, SIGKILL);
}

TEST(RemoteWebDevice, JoinsAndLeavesARunningBrowser)
{
    DriverProgram driver("chromedriver");
    std::string id = create_session(driver.url(), new_session({.browser_settings = NO_WINDOW})).id;
    RemoteWebDevice device("remote-1", RemoteWebDeviceSpecs{.driver_url = driver.url(), .session_id = id});
    device.start();
    device.open_website(address_of(MARKED_PAGE));
    device.click(find_mark(device.get_screen()), 0, 0, false);
    device.open_new_tab();
    EXPECT_EQ(find_mark(device.get_screen()), BoundBox(700, 300, 706, 306));
    device.close();
    EXPECT_FALSE(device.is_running());

    BrowserSession session(driver.url(), id);
    EXPECT_EQ(session.run_script("return events").as_text(), "mousedown mouseup ");
    session.quit();
    EXPECT_THROW(device.start(), ConnectionError);
}

TEST_F(WebDeviceTest, KnowsWhatLiesInFrontOfThePage)
{
    const std::string PAGE = R"(<!DOCTYPE html><meta charset="utf-8"><style>
        body { margin: 0 } button { width: 100px; height: 30px; position: relative }
        .box { position: absolute; left: 200px; top: 200px; width: 300px; height: 200px; margin: 0; padding: 0; background: #fff }
        .veil { position: fixed; inset: 0; background: #0008 }</style>
        <button onclick="document.title = 'behind'">Save</button>
        <p style="margin: 270px">This text is long enough to reach the places below the box.</p>)";
    const std::string INSIDE = R"(<button onclick="document.title = 'inside'">Save</button>)";
    const BoundBox behind(40, 10, 60, 20), inside(240, 210, 260, 220), empty(880, 305, 900, 315);
    struct
    {
        std::string what, shown;
        bool has_veil;
    } const CASES[] = {
        {"a dialog of the browser",
         "<dialog class=box>" + INSIDE +
             "</dialog><script>document.querySelector('dialog').showModal()</script>",
         true},
        {"one of a script", "<div class=veil><div class=box>" + INSIDE + "</div></div>", true},
        {"one beside its veil",
         "<div class=veil></div><div style='position: fixed; inset: 0'><div class=box>" + INSIDE +
             "</div></div>",
         true},
        {"one that keeps the clicks from its page",
         "<div class=veil style='pointer-events: auto'></div><div class=box style='pointer-events: auto'>" +
             INSIDE + "</div><script>document.body.style.pointerEvents = 'none'</script>",
         true},
        {"one before a veil of lines",
         "<div class=veil style='background: repeating-linear-gradient(45deg, #000 0 1px, #0000 1px 5px)'>"
         "</div><div class=box>" +
             INSIDE + "</div>",
         true},
        {"one before a veil of dots",
         "<div class=veil style=\"background: url('data:image/svg+xml,<svg xmlns=%22http://www.w3.org/2000/"
         "svg%22 width=%224%22 height=%224%22><circle r=%221%22/></svg>')\"></div><div class=box>" +
             INSIDE + "</div>",
         true},
        {"a veil that lets clicks through",
         "<div class=veil style='pointer-events: none'></div><div class=box>" + INSIDE + "</div>", false},
        {"a list", "<div class=box role=listbox>" + INSIDE + "</div>", false},
    };
    for (const auto& [what, shown, has_veil] : CASES) {
        SCOPED_TRACE(what);
        show(PAGE + shown);
        device->get_screen();
        const auto standing = device->get_standing({behind, inside});
        EXPECT_EQ(standing[0].depth, Standing::REST);
        EXPECT_EQ(standing[1].depth, 0);
        device->click(inside, 0, 0, false);
        EXPECT_EQ(run("return document.title"), "inside");
        if (has_veil)
            EXPECT_THROW(device->click(behind, 0, 0, false), RuntimeError);
        else
            device->click(behind, 0, 0, false);
        EXPECT_EQ(run("return document.title"), has_veil ? "inside" : "behind");
        if (has_veil) {
            EXPECT_THROW(device->click(empty, 0, 0, false), RuntimeError);
        }
    }
}

TEST_F(WebDeviceTest, ClosesListsThatWouldTakeTheClick)
{
    const std::string PAGE = R"(<!DOCTYPE html><meta charset="utf-8"><style>
        body { margin: 0 } #save { width: 100px; height: 30px } #list { z-index: 2; pointer-events: auto }
        .box { position: fixed; left: 200px; top: 200px; width: 300px; height: 200px; background: #fff }
        .veil { position: fixed; inset: 0 }</style>
        <div id=page><button id=save onclick="count = (window.count ?? 0) + 1">Save</button></div>)";
    const std::string LIST = "<div id=list class=box role=listbox><p role=option>Red</p></div>",
                      CLOSE =
                          "for (const one of [list, ...document.querySelectorAll('.veil')]) one.remove(); ";
    const BoundBox save(40, 10, 60, 20), entry(300, 215, 310, 225);
    struct
    {
        std::string what, shown;
        bool is_in_way;
    } const CASES[] = {
        {"a clear veil", "<div class=veil onclick=\"" + CLOSE + "\"></div>" + LIST, true},
        {"a page that takes no clicks",
         LIST + "<script>document.body.style.pointerEvents = 'none'; onpointerdown = () => { " + CLOSE +
             "document.body.style.pointerEvents = '' }</script>",
         true},
        {"an inert page",
         LIST + "<script>page.inert = true; onclick = () => { " + CLOSE + "page.inert = false }</script>",
         true},
        {"a list that lets clicks through", LIST, false},
        {"the veil of a dialog with a list",
         "<div class=veil onclick=\"" + CLOSE + "\"></div><div role=dialog class=box><input>" + LIST +
             "</div>",
         false},
    };
    for (const auto& [what, shown, is_in_way] : CASES) {
        SCOPED_TRACE(what);
        show(PAGE + shown);
        device->get_screen();
        EXPECT_FALSE(device->close_menus_before(entry, 0, 0));
        EXPECT_EQ(device->close_menus_before(save, 0, 0), is_in_way);
        EXPECT_EQ(run("return document.querySelector('#list') ? 'open' : 'closed'"),
                  is_in_way ? "closed" : "open");
        EXPECT_EQ(run("return String(window.count)"), "undefined") << "the button was not pressed yet";
    }
}

TEST_F(WebDeviceTest, TellsTitlesFromWhatTakesClicks)
{
    show(
        R"(<!DOCTYPE html><meta charset="utf-8"><style>body { margin: 0 } body > * { display: block; height: 40px; margin: 0 }</style>
        <h1>Orders</h1><a href="#">Orders</a><h2><a href="#">Orders</a></h2><label for=name>Name</label>
        <label>Send<input type=file hidden></label><div>Orders</div>
        <div role=dialog aria-labelledby=title><span id=title>Orders</span></div>
        <label style="cursor: pointer">Save drafts<input type=checkbox></label>
        <label style="border: 1px solid">Draft<input type=checkbox hidden></label><input id=name value="Orders">
        <select size=2><option>Orders</select><div role=listbox><a role=option>Orders</a></div>)");
    device->get_screen();
    std::vector<Area> places;
    for (int y = 0; y < 480; y += 40)
        places.emplace_back(5, y + 5, 15, y + 15);
    std::vector<std::optional<bool>> takes_click;
    std::string switches, switch_labels, values; // their numbers
    for (const Standing& standing : device->get_standing(places)) {
        const std::string number = std::to_string(takes_click.size()) + " ";
        takes_click.push_back(standing.takes_click);
        switches += standing.is_switch ? number : "";
        switch_labels += standing.is_switch_label ? number : "";
        values += standing.is_value ? number : "";
    }
    EXPECT_THAT(takes_click, testing::ElementsAre(false, true, true, false, true, std::nullopt, false, true,
                                                  true, true, true, true));
    EXPECT_EQ(switches, "7 8 ");
    EXPECT_EQ(switch_labels, "7 ");
    EXPECT_EQ(values, "9 10 11 ");
}

TEST_F(WebDeviceTest, TellsOfItsFieldsAndSwitches)
{
    show(R"(<!DOCTYPE html><meta charset="utf-8"><style>
        body { margin: 0 } body > * { position: absolute; width: 100px; height: 30px; margin: 0; padding: 0; border: 0; box-sizing: border-box }
        .small { width: 13px; height: 13px } .far { top: 5000px }</style>
        <label for=town style="left: 10px; top: 10px">Town</label><select id=town style="left: 120px; top: 10px"></select>
        <textarea style="left: 10px; top: 50px"></textarea>
        <input type=checkbox checked class=small style="left: 10px; top: 100px">
        <span role=switch style="left: 120px; top: 100px">Sound</span>
        <label for=note style="left: 10px; top: 150px">Note</label><input id=note class=far>
        <iframe style="left: 10px; top: 200px; height: 60px" srcdoc="<input style='position: absolute; left: 5px; top: 5px; width: 60px; height: 20px; box-sizing: border-box'>"></iframe>
        <input type=hidden><input type=submit><input style="width: 1px"><input id=covered style="left: 10px; top: 300px">
        <div style="left: 0; top: 290px; width: 400px; height: 200px; background: #fff">In front</div>)");
    device->get_screen();
    std::vector<std::string> told;
    for (const BoundBox& box : device->get_shown_controls()) {
        told.push_back(fmt::format("{} {},{} {}x{}", enum_text(box.label), box.x_min, box.y_min, box.width(),
                                   box.height()));
        for (const Area& label : box.text_boxes)
            told.back() += fmt::format(" by {},{}", label.x_min, label.y_min);
        if (auto is_checked = box.checkbox_state())
            told.back() += *is_checked ? " checked" : " empty";
    }
    EXPECT_THAT(told, testing::ElementsAre("input 120,10 100x30 by 10,10", "textarea 10,50 100x30",
                                           "checkbox 10,100 13x13 checked", "toggle 120,100 100x30",
                                           "text 10,150 100x30", "input 15,205 60x20"));
}

// As component libraries build them.
TEST_F(WebDeviceTest, TellsWhatPeopleSeeOfAControlOfManyParts)
{
    show(R"(<!DOCTYPE html><meta charset="utf-8"><style>
        body { margin: 0 } body > * { position: absolute; left: 0; width: 200px; height: 30px; box-sizing: border-box; margin: 0 }
        .hidden { position: absolute; width: 1px; height: 1px; overflow: hidden }</style>
        <div id=list style="top: 0"><span class=hidden><select><option>Red</select></span>
            <span class=hidden><input role=combobox readonly></span>Red</div>
        <input style="top: 40px"><button role=combobox style="top: 40px; width: 60px">+44</button>
        <div style="top: 80px"><div hidden><input role=combobox></div>Search</div>
        <div role=checkbox style="top: 120px; width: 40px"><input type=checkbox role=switch checked style="width: 40px; height: 30px; margin: 0"></div>
        <button style="top: 160px"><span aria-hidden=true>&times;</span></button>
        <input type=button value="..." style="top: 200px"><button style="top: 240px">Save</button><button style="top: 280px"></button>)");
    device->get_screen();
    std::vector<std::string> told;
    for (const BoundBox& box : device->get_shown_controls())
        told.push_back(fmt::format("{} {} {}x{} {}", enum_text(box.label), box.y_min, box.width(),
                                   box.height(), box.text));
    EXPECT_THAT(told, testing::ElementsAre("input 0 200x30 ", "input 40 200x30 ", "toggle 120 40x30 ",
                                           "button 160 200x30 ×", "button 200 200x30 ..."));
}

}
