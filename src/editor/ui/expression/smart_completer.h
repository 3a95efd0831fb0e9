#pragma once

#include "editor/ui/expression/line_edit_plain_text.h"
#include "editor/ui/expression/suggestion_popup.h"
#include "editor/ui/support/background.h"

#include <QTimer>

#include "editor/core/python/reference.h"

#include <optional>

class QLabel;

namespace tarvik::editor {

// Suggests below a field what may follow the text before the cursor, and explains above it the function that
// is being called. Both are worked out in the background once typing pauses. The suggestions cover the next
// fields, so they come when the user writes here or asks for them, and go once he has picked one.
class SmartCompleter : public QObject
{
    Q_OBJECT

public:
    explicit SmartCompleter(LineEditPlainText* field);

    void set_variables(const std::optional<PyRef>& variables) { variables_ = variables; }
    void suggest();
    void follow_text(); // when the user has changed it
    void follow_focus(Qt::FocusReason reason);
    void hide_popup();
    CodeSuggestionPopup& popup() { return *popup_; }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    // What was found for one text and one place of the cursor.
    struct Completion
    {
        QString text;
        int cursor = 0;
        int start = 0, end = 0; // of what a suggestion replaces
        std::vector<SuggestionRow> rows;
        QString hint;
    };
    static Completion complete(const QString& text, int cursor, const std::optional<PyRef>& variables);

    void compute();
    void fill_lists();
    void show_completion(Completion completion);
    void show_hint(const QString& html);
    void follow_window();
    bool is_current() const;
    bool handles_key(int key);
    bool waits_for_suggestions(int key);
    void play_waiting_keys();
    void insert(int tab, QString text);

    LineEditPlainText* const field_;
    CodeSuggestionPopup* popup_;
    QLabel* hint_;
    std::optional<PyRef> variables_;
    Completion shown_;
    bool is_wanted_ = false;        // by the user
    std::vector<int> waiting_keys_; // for suggestions that are still being looked for
    bool is_playing_keys_ = false;
    QTimer timer_;
    Background background_{this};
};

}
