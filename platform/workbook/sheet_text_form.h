#pragma once

#include "platform/controls/form.h"
#include "platform/workbook/sheet_text_form.form.h"

class TCustomEdit;

// Asks the user for the text that a command of a sheet needs, such as the sheet's new name.
class TSheetTextForm : public TForm, public TSheetTextFormComponents {
    Q_OBJECT

public:
    struct Question {
        enum Kind { OneLine, ManyLines, Password };

        QString title;
        QString request;
        QString text;  // shown at the beginning
        Kind kind = OneLine;
    };
    using Accept = std::function<void(const QString&)>;

    explicit TSheetTextForm(TComponent* owner = nullptr) : TForm(owner) {}

    // If `accept` raises an exception, the window stays open, so that the user can correct the text.
    static void Ask(const Question& question, Accept accept);

    void OkClick(TObject* Sender);

private:
    TCustomEdit* edit_ = nullptr;
    Accept accept_;
};
