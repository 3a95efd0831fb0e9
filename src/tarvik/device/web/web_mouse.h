#pragma once

#include "tarvik/constants/keys.h"
#include "tarvik/device/web/browser_session.h"
#include "tarvik/device/web/devtools_page.h"

namespace tarvik {

// The mouse in a browser's window, in the page's pixels.
class WebMouse
{
public:
    using Button = InputActions::Button;

    virtual ~WebMouse() = default;
    void move_to(Point point); // with a button pressed as slowly as a hand, or the page does not follow
    // clicks: 2 for the second one of a double click.
    virtual void press(Button button = Button::left, int clicks = 1) = 0;
    virtual void release() = 0;
    // Below 0 = up.
    virtual void turn_wheel(Point point, int pixels) = 0;

    const std::optional<Point>& point() const { return point_; } // nothing before it was first moved
    void click(Button button = Button::left, int clicks = 1)
    {
        press(button, clicks);
        release();
    }

protected:
    explicit WebMouse(int too_far) : too_far_(too_far) {}

    virtual void go_to(Point point) = 0;

    std::optional<Button> pressed_;

private:
    void jump_to(Point point);

    const int too_far_; // pixels by which it goes past the end of a drag, and then back
    std::optional<Point> point_;
};

// As the browser's driver moves it.
class DriverMouse : public WebMouse
{
public:
    // The driver refuses points outside of the page.
    explicit DriverMouse(BrowserSession& session) : WebMouse(0), session_(session) {}

    void press(Button button, int clicks) override;
    void release() override;
    void turn_wheel(Point point, int pixels) override;

private:
    void go_to(Point point) override;

    BrowserSession& session_;
};

// Without the driver, which asks the pages how large they are and believes whatever their variables say.
class DevtoolsMouse : public WebMouse
{
public:
    // `held_keys` are those that the driver holds down.
    DevtoolsMouse(DevtoolsPage& page, const std::vector<BaseKey>& held_keys)
        : WebMouse(4), page_(page), held_keys_(held_keys)
    {
    }

    void press(Button button, int clicks) override;
    void release() override;
    void turn_wheel(Point point, int pixels) override;

private:
    void go_to(Point point) override;
    void send(std::string_view event);
    int modifiers() const;

    DevtoolsPage& page_;
    const std::vector<BaseKey>& held_keys_;
    int clicks_ = 0;
};

}
