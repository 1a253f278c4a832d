#pragma once

#include <QWidget>

class TForm;

// The window of a form. The form decides where Tab moves the focus, and where the focus goes when its control
// disappears.
class FormWidget : public QWidget {
public:
    explicit FormWidget(TForm& form) : form_(form) {}

protected:
    bool focusNextPrevChild(bool next) override;

private:
    TForm& form_;
};
