#include "framework/forms/param_search_frame.h"

#include "framework/controls/zel_speed_button.h"
#include "framework/forms/smart_combo_box.h"
#include "framework/foundation/messages.h"
#include "platform/components/timer.h"
#include "platform/components/type_info.h"
#include "platform/controls/standard.h"

#include "framework/forms/param_search_frame.form.inc"

namespace {

// Returns the caption of a parameter, or an empty text for other controls.
QString CaptionOf(const TControl& control) {
    const bool isButton = dynamic_cast<const TCustomButton*>(&control) || dynamic_cast<const TSpeedButton*>(&control);
    if (isButton || dynamic_cast<const TTabSheet*>(&control) || !control.Visible()) return {};
    if (!IsPublished(&control, u"Caption")) return {};
    return PropertyValue(&control, u"Caption").ToText().remove(u'&').simplified();
}

// Opens the page on which the control lies, and also the pages around that page.
void BringIntoSight(TControl& control) {
    for (TWinControl* around = control.Parent(); around; around = around->Parent()) {
        if (auto* page = dynamic_cast<TTabSheet*>(around); page && page->PageControl())
            page->PageControl()->SetActivePage(page);
        if (auto* box = dynamic_cast<TScrollBox*>(around)) box->ScrollInView(&control);
    }
}

}  // namespace

void AttachParamSearchPanel(TForm& Form) {
    auto* const panel = dynamic_cast<TWinControl*>(Form.FindComponent(u"pnlParamSearch"));
    if (!panel || !dynamic_cast<IParameterForm*>(&Form) || Form.FindComponent(u"frmParamSearchFrame")) return;
    std::unique_ptr<TfrmParamSearchFrame> frame(CreateComponent<TfrmParamSearchFrame>(&Form));
    frame->SearchIn(Form);
    frame->SetAlign(TControl::alClient);
    frame.release()->SetParent(panel);
}

void TfrmParamSearchFrame::SearchIn(const TForm& ParamForm) {
    constexpr int searchHint = -7296;
    QStringList captions;
    for (int i = 0; i < ParamForm.ComponentCount(); ++i) {
        auto* const control = dynamic_cast<TControl*>(ParamForm.Component(i));
        const QString caption = control ? CaptionOf(*control) : QString();
        if (caption.isEmpty()) continue;
        captions.append(caption);
        controls_.emplace_back(control);
    }
    SearchCombo->SetTextHint(GetIdText(searchHint));
    SearchCombo->Items()->Append(captions);
    SearchCombo->InitSmartCombo();
}

void TfrmParamSearchFrame::FindControl() {
    const int entry = SearchCombo->StoredIndex();
    if (entry < 0 || !controls_[size_t(entry)]) return;
    found_ = controls_[size_t(entry)];
    BringIntoSight(*found_);
    Shape1->Hide();
    Shape1->Tag = 0;
    Timer1->SetEnabled(true);
}

// The frame lies on the form itself, because a panel may end right at its control. Its position is calculated at every
// step, because a page arranges its controls only when it is first shown.
void TfrmParamSearchFrame::Timer1Timer(TObject*) {
    constexpr int steps = 6, distance = 2;
    const bool goesOn = found_ && ++Shape1->Tag < steps;
    Timer1->SetEnabled(goesOn);
    if (goesOn) {
        TForm& form = *ParentForm();
        const QPoint corner = form.ScreenToClient(found_->ClientToScreen(QPoint(-distance, -distance)));
        Shape1->SetParent(&form);
        Shape1->SetBounds(corner.x(), corner.y(), found_->Width() + 2 * distance, found_->Height() + 2 * distance);
        Shape1->BringToFront();
    }
    Shape1->SetVisible(goesOn && !Shape1->Visible());
}

#include "moc_param_search_frame.cpp"
