#pragma once

#include <QPointer>

#include "framework/forms/param_search_frame.form.h"
#include "platform/controls/frame.h"

// A form of parameters: it has no records to move through. With a panel named pnlParamSearch it can be searched.
class IParameterForm {
public:
    virtual ~IParameterForm() = default;
};

void AttachParamSearchPanel(TForm& Form);

// Leads to a parameter by a part of its caption: opens its page and makes a frame blink around it.
class TfrmParamSearchFrame : public TFrame, public TfrmParamSearchFrameComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;

    void SearchIn(const TForm& ParamForm);
    void FindControl();

    void btnParamSearchClick(TObject* /*Sender*/) { FindControl(); }
    void Timer1Timer(TObject* Sender);

private:
    std::vector<QPointer<TControl>> controls_;  // by the entries of the list
    QPointer<TControl> found_;
};
