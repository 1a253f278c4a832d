#pragma once

#include <QPointer>

#include "framework/forms/param_search_frame.form.h"
#include "platform/controls/frame.h"

// A form of parameters. It has no records to move through. If it has a panel named pnlParamSearch, the user can search
// for a parameter.
class IParameterForm {
public:
    virtual ~IParameterForm() = default;
};

void AttachParamSearchPanel(TForm& Form);

// Finds a parameter by a part of its caption, opens its page and lets a frame blink around it.
class TfrmParamSearchFrame : public TFrame, public TfrmParamSearchFrameComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;

    void SearchIn(const TForm& ParamForm);
    void FindControl();

    void btnParamSearchClick(TObject* /*Sender*/) { FindControl(); }
    void Timer1Timer(TObject* Sender);

private:
    std::vector<QPointer<TControl>> controls_;  // in the order of the entries in the list
    QPointer<TControl> found_;
};
