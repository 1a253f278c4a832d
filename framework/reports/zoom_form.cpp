/*
 * Lets the user choose the scale at which a report book is shown, from fixed choices or as typed
 * text. Ask and OkClick pass the value through the caption of `zoom`, which holds the old scale at
 * first and the chosen one after OK.
 */
#include "framework/reports/zoom_form.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rapor_book.h"
#include "platform/controls/standard.h"
#include "platform/runtime/number_text.h"
#include "framework/reports/zoom_form.form.inc"

namespace {

constexpr int ZoomProgram = 904;
constexpr int CustomScale = 2;

}  // namespace

void TZelFormZoom::Ask(IRaporBook& book) {
    const QPointer<TWinControl> control = book.Control();
    const std::unique_ptr<TZelFormZoom> form(CreateComponent<TZelFormZoom>(nullptr));
    form->zoom->SetCaption(QString::number(book.ViewScale()));
    // The control may be destroyed while the window is open; `control` is then null and the book
    // isn't touched.
    if (form->ShowModal() == mrOk && control) book.SetViewScale(qint16(TextToIntStrict(form->zoom->Caption())));
}

void TZelFormZoom::FormCreate(TObject* Sender) {
    Scales->Button(CustomScale)->SetCaption(GetIdText(-50));
    Arrows->SetPosition(Arrows->Min);
    ScalesClick(Sender);
}

void TZelFormZoom::FormActivate(TObject*) { Session().SetZelvar_Program(ZoomProgram); }

void TZelFormZoom::ScalesClick(TObject*) {
    Custom->SetEnabled(Scales->ItemIndex() == CustomScale);
    Arrows->SetEnabled(Custom->Enabled());
}

void TZelFormZoom::OkClick(TObject*) {
    zoom->SetCaption(Custom->Enabled() ? Custom->Text().trimmed() : Scales->Button(Scales->ItemIndex())->Caption());
    ModalResult = mrOk;
}
