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
    virtual void move_to(Point point) = 0;
    // clicks: 2 for the second one of a double click.
    virtual void press(Button button = Button::left, int clicks = 1) = 0;
    virtual void release() = 0;
    void click(Button button = Button::left, int clicks = 1)
    {
        press(button, clicks);
        release();
    }
};

// As the browser's driver moves it.
class DriverMouse : public WebMouse
{
public:
    explicit DriverMouse(BrowserSession& session) : session_(session) {}

    void move_to(Point point) override;
    void press(Button button, int clicks) override;
    void release() override;

private:
    BrowserSession& session_;
    std::optional<Button> pressed_;
};

// Without the driver, which asks the pages how large they are and believes whatever their variables say.
class DevtoolsMouse : public WebMouse
{
public:
    // `held_keys` are those that the driver holds down.
    DevtoolsMouse(DevtoolsPage& page, const std::vector<BaseKey>& held_keys)
        : page_(page), held_keys_(held_keys)
    {
    }

    void move_to(Point point) override;
    void press(Button button, int clicks) override;
    void release() override;

private:
    void send(std::string_view event);

    DevtoolsPage& page_;
    const std::vector<BaseKey>& held_keys_;
    Point point_;
    std::optional<Button> pressed_;
    int clicks_ = 0;
};

}
