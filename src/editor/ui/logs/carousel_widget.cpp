/*
 * Shows the screenshots of a run one by one, with captions, zoom, playback and marks for errors
 * and warnings. The position of img_slider is the shared state: the buttons, the playback timer
 * and go_to_error just move it, and its change signal leads to show_position, which updates the
 * caption and border and starts reading the picture. Reading runs apart from that, one picture at
 * a time, and ends in show_screenshot. show_run replaces the run and resets all of this. The first
 * picture is fitted to the view, and later ones keep the scale.
 */
#include "editor/ui/logs/carousel_widget.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/loading_widgets.h"

#include <QGraphicsPixmapItem>

namespace tarvik::editor {

namespace {

struct Speed
{
    const char* label;
    int interval; // ms
};
constexpr Speed PLAYBACK_SPEEDS[]{{"0.1s", 100}, {"0.25s", 250}, {"0.5s", 500}, {"1s", 1000}, {"2s", 2000}};
// A place in PLAYBACK_SPEEDS, counted from 0: 3 is "1s", so 1000 ms.
constexpr int DEFAULT_SPEED = 3;

constexpr int HIGHEST_CAPTION = 60; // px
constexpr const char
    *STYLE_CAPTION = "padding: 4px 8px; color: palette(window-text); background: palette(alternate-base);",
    *STYLE_ERROR_BORDER = "ResizableGraphicsView { border: 2px solid red; }";

}

// The pixmap item is made by graphics_scene_ in the initializer list, so the scene must be
// declared before it in the class.
CarouselWidget::CarouselWidget(QWidget* parent)
    : QWidget(parent), reading_(this), pixmap_item_(graphics_scene_.addPixmap({})),
      metadata_label_(new QLabel(this)), loading_overlay_(new LoadingOverlay({}, this))
{
    setupUi(this);
    toolbar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    apply_themed_icons({{action_actual_size, Rc_IconsPaths::ZOOM_RESET},
                        {action_zoom_in, Rc_IconsPaths::ZOOM_IN},
                        {action_zoom_out, Rc_IconsPaths::ZOOM_OUT},
                        {action_fit_window, Rc_IconsPaths::FIT_TO_SCREEN},
                        {action_go_to_error, Rc_IconsPaths::DIALOG_ERROR_SYMBOLIC},
                        {action_generate_images, Rc_IconsPaths::IMAGE_SQUARE},
                        {left_tool_button, Rc_IconsPaths::SKIP_BACKWARD_FILL},
                        {play_tool_button, Rc_IconsPaths::PLAY_FILL},
                        {stop_tool_button, Rc_IconsPaths::STOP_FILL},
                        {right_tool_button, Rc_IconsPaths::SKIP_FORWARD_FILL}});

    pixmap_item_->setTransformationMode(Qt::SmoothTransformation);
    graphics_view->setScene(&graphics_scene_);
    metadata_label_->setTextFormat(Qt::PlainText);
    metadata_label_->setWordWrap(true);
    metadata_label_->setMaximumHeight(HIGHEST_CAPTION);
    metadata_label_->setTextInteractionFlags(Qt::TextSelectableByMouse);
    metadata_label_->setStyleSheet(STYLE_CAPTION);
    verticalLayout->insertWidget(verticalLayout->indexOf(player_bar), metadata_label_);
    // Lets the mouse through to the pictures below the overlay.
    loading_overlay_->setAttribute(Qt::WA_TransparentForMouseEvents);

    for (const Speed& speed : PLAYBACK_SPEEDS)
        speed_combo->addItem(speed.label, speed.interval);
    // Connected before the default is selected, so that the change from entry 0 to entry 3 also
    // sets the timer's interval.
    on(speed_combo, &QComboBox::currentIndexChanged, this,
       [this] { playback_timer_.setInterval(speed_combo->currentData().toInt()); });
    speed_combo->setCurrentIndex(DEFAULT_SPEED);

    on(action_actual_size, &QAction::triggered, graphics_view, [this] { graphics_view->reset_scale(); });
    on(action_zoom_in, &QAction::triggered, graphics_view, [this] { graphics_view->zoom_in(); });
    on(action_zoom_out, &QAction::triggered, graphics_view, [this] { graphics_view->zoom_out(); });
    on(action_fit_window, &QAction::triggered, this, &CarouselWidget::fit);
    on(action_go_to_error, &QAction::triggered, this, &CarouselWidget::go_to_error);
    on(action_generate_images, &QAction::triggered, this, &CarouselWidget::request_images_signal);
    // No check for the ends is needed: the slider keeps its value within its range, so -1 becomes
    // 0.
    on(left_tool_button, &QToolButton::clicked, this,
       [this] { img_slider->setValue(img_slider->value() - 1); });
    on(right_tool_button, &QToolButton::clicked, this,
       [this] { img_slider->setValue(img_slider->value() + 1); });
    on(play_tool_button, &QToolButton::clicked, this, &CarouselWidget::play);
    on(stop_tool_button, &QToolButton::clicked, this, &CarouselWidget::stop);
    on(&playback_timer_, &QTimer::timeout, this, &CarouselWidget::advance_one_frame);
    on(img_slider, &QSlider::valueChanged, this, &CarouselWidget::show_position);

    set_own_texts();
    set_visibility(false);
    // An empty run brings the buttons, slider and caption into their resting state.
    show_run({}, {});
}

void CarouselWidget::set_own_texts()
{
    img_slider->setToolTip(T("CarouselWidget", "Drag to scrub screenshots. Red dot = error, orange dot = "
                                               "warning — click 'Go to Error' to jump there."));
    loading_overlay_->set_text(T("CarouselWidget", "Generating images…"));
}

void CarouselWidget::show_run(ScreenshotPresentation presentation, ReadScreenshot read)
{
    presentation_ = std::move(presentation);
    read_ = std::move(read);
    // The reading under way belongs to the former run and is dropped before the view is cleared,
    // or its picture could still turn up in the new run.
    reading_.drop();
    stop();
    // Lets the first picture of the new run be fitted again.
    fitted_scale_.reset();
    show_screenshot({});

    const auto& error = presentation_.error_position;
    const QList<QAction*> buttons = toolbar->actions();
    for (qsizetype i : {0, 1}) // with the line behind it
        buttons[buttons.indexOf(action_go_to_error) + i]->setVisible(error.has_value());
    img_slider->set_error_positions(error ? std::vector{*error} : std::vector<int>());
    img_slider->set_warning_positions(presentation_.warning_positions);
    // Moving from 7 to 0 would send a signal, but staying at 0 would not. With signals blocked,
    // the direct call below updates the view exactly once in either case.
    const QSignalBlocker quiet(img_slider);
    // 12 screenshots give the range 0 to 11. None would give -1 as the end, so it is raised to 0,
    // and show_position then finds that nothing is there.
    img_slider->setRange(0, std::max(0, static_cast<int>(presentation_.screenshots.size()) - 1));
    img_slider->setValue(0);
    show_position();
}

void CarouselWidget::show_position()
{
    const int position = img_slider->value();
    const bool is_there = position < static_cast<int>(presentation_.screenshots.size());
    const QString caption =
        is_there ? QString::fromStdString(presentation_.screenshots[position].description) : QString();
    metadata_label_->setText(caption);
    metadata_label_->setVisible(!caption.isEmpty());
    graphics_view->setStyleSheet(is_there && presentation_.error_position == position ? STYLE_ERROR_BORDER
                                                                                      : "");
    // If a reading is running, nothing is started here: when it finishes, it sees that the slider
    // has moved and reads the new position.
    if (is_there && !reading_.is_running())
        read_screenshot();
}

// One at a time: whoever drags the slider passes hundreds.
void CarouselWidget::read_screenshot()
{
    // The position is noted at the start and compared at the end. If the slider goes from 3 to 40
    // during the reading, picture 3 is shown, then 40 is read, and those between are skipped.
    // Callers must make sure that the position has a screenshot.
    const int position = img_slider->value();
    // The reader and the entry are copied, so the work doesn't depend on members that show_run may
    // replace meanwhile.
    reading_.run([read = read_, shown = presentation_.screenshots[position]] { return read(shown); },
                 [this, position](const QImage& screenshot) {
                     show_screenshot(screenshot);
                     if (position != img_slider->value())
                         read_screenshot();
                 });
}

void CarouselWidget::show_screenshot(const QImage& screenshot)
{
    // A null picture empties the view and leaves the scene's size and the scale alone.
    pixmap_item_->setPixmap(QPixmap::fromImage(screenshot));
    if (screenshot.isNull())
        return;
    graphics_scene_.setSceneRect(screenshot.rect());
    // Once a fit has succeeded, further pictures keep the scale, and with it any zoom the user
    // chose.
    if (!fitted_scale_)
        fit();
}

void CarouselWidget::fit()
{
    // A hidden widget may not have its final size yet. fitted_scale_ then stays unset, and
    // showEvent tries again.
    if (!isVisible() || pixmap_item_->pixmap().isNull())
        return;
    graphics_view->fit_scene_in_view(false);
    // Remembered so that resizeEvent can tell whether the user has zoomed since.
    fitted_scale_ = graphics_view->scale_exponent();
}

void CarouselWidget::go_to_error()
{
    if (presentation_.error_position)
        img_slider->setValue(*presentation_.error_position);
}

void CarouselWidget::play()
{
    // At the end, playback begins again from the first picture.
    if (img_slider->value() == img_slider->maximum())
        img_slider->setValue(0);
    playback_timer_.start();
    play_tool_button->hide();
    stop_tool_button->show();
}

void CarouselWidget::stop()
{
    playback_timer_.stop();
    stop_tool_button->hide();
    play_tool_button->show();
}

void CarouselWidget::advance_one_frame()
{
    // The stop comes one tick after the last picture was reached, so that one also stays for a
    // full interval.
    if (img_slider->value() == img_slider->maximum())
        stop();
    else
        img_slider->setValue(img_slider->value() + 1);
}

void CarouselWidget::set_loading(bool loading)
{
    // No further request can be made from here while images are being generated.
    action_generate_images->setEnabled(!loading);
    loading ? loading_overlay_->start() : loading_overlay_->stop();
    place_overlay();
}

void CarouselWidget::set_visibility(bool can_request)
{
    action_generate_images->setVisible(can_request);
}

// No layout places the overlay, so it is centred over the view by hand whenever the widget is
// shown or resized or loading changes. Raising it keeps it above its siblings.
void CarouselWidget::place_overlay()
{
    QRect place = loading_overlay_->rect();
    place.moveCenter(graphics_view->geometry().center());
    loading_overlay_->setGeometry(place);
    loading_overlay_->raise();
}

void CarouselWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        // Renews the texts from the form first; those set in code follow, so they have the last
        // word.
        retranslateUi(this);
        set_own_texts();
    }
    QWidget::changeEvent(event);
}

void CarouselWidget::showEvent(QShowEvent* event)
{
    QWidget::showEvent(event);
    place_overlay();
    // Makes up for a fit that was refused while the widget was hidden.
    if (!fitted_scale_)
        fit();
}

void CarouselWidget::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    place_overlay();
    // Refits as long as the scale is still the one from the last fit. After a zoom by the user the
    // two differ and the zoom stays; before the first fit the unset value equals no scale, so
    // nothing happens.
    if (fitted_scale_ == graphics_view->scale_exponent())
        fit();
}

}

#include "moc_carousel_widget.cpp"
