#pragma once

#include "platform/controls/form.h"
#include "platform/workbook/sheet_text_form.form.h"

class TCustomEdit;

// Asks for the one text that a command of a sheet needs.
class TSheetTextForm : public TForm, public TSheetTextFormComponents {
    Q_OBJECT

public:
    struct Question {
        enum Kind { OneLine, ManyLines, Password };

        QString title;
        QString request;
        QString text;  // to begin with
        Kind kind = OneLine;
    };
    using Accept = std::function<void(const QString&)>;

    explicit TSheetTextForm(TComponent* owner = nullptr) : TForm(owner) {}

    // When take raises, the window stays for a better answer.
    static void Ask(const Question& question, Accept accept);

    void OkClick(TObject* Sender);

private:
    TCustomEdit* edit_ = nullptr;
    Accept accept_;
};
