#pragma once

#include <QWidget>

class TForm;

// The window of a form. The form says where Tab goes, also when the control that had the focus vanishes.
class FormWidget : public QWidget {
public:
    explicit FormWidget(TForm& form) : form_(form) {}

protected:
    bool focusNextPrevChild(bool next) override;

private:
    TForm& form_;
};
