/*
 * Runs the preview window: buttons, keys and the typed page number lead to TurnTo, which keeps the
 * shown page, the number box and the buttons in step. FormCreate has to run before SetDocument,
 * because TurnTo draws on Paper. The zoom is kept outside the window, so the next preview starts
 * with it.
 */
#include "platform/printing/preview_form.h"

#include "platform/controls/standard.h"
#include "platform/controls/work_area.h"
#include "platform/printing/print_output.h"
#include "platform/printing/preview_form.form.inc"

namespace {
int lastZoomIndex = 1;  // the whole page, until the user chooses another zoom
}

void TPreviewForm::FormCreate(TObject*) {
    FillWorkArea(*this);
    Paper = new TPageView(this);
    Paper->SetParentComponent(this);
    Paper->SetAlign(alClient);
    Paper->OnTurn = [this](int step) { TurnTo(page_ + step); };
    SetActiveControl(Paper);
    Zoom->SetItemIndex(lastZoomIndex);
    ZoomChange(this);
}

void TPreviewForm::SetDocument(const PrintDocument& document) {
    document_ = &document;
    if (!document.Title.isEmpty()) SetCaption(Caption() + u" - "_s + document.Title);
    PageCount->SetCaption(u"/ %1"_s.arg(document.PageCount()));
    TurnTo(1);
}

// Pages outside the document are clamped, so callers can pass page_ + 1 on the last page. page_
// starts at 0, so the first call does show page 1.
void TPreviewForm::TurnTo(int page) {
    page = std::clamp(page, 1, document_->PageCount());
    if (std::exchange(page_, page) == page) return;
    Paper->ShowPage(document_->PageAt(page - 1));
    // The text is replaced only when its number differs, so a typed "07" stays while page 7 is
    // shown.
    if (PageNumber->Text().toInt() != page) PageNumber->SetText(QString::number(page));
    for (TButton* button : {First, Previous}) button->SetEnabled(page > 1);
    for (TButton* button : {Next, Last}) button->SetEnabled(page < document_->PageCount());
}

void TPreviewForm::TurnClick(TObject* Sender) {
    TurnTo(Sender == First ? 1 : Sender == Last ? document_->PageCount() : page_ + (Sender == Next ? 1 : -1));
}

void TPreviewForm::PageNumberChange(TObject*) {
    // Empty or unreadable text gives 0 and leaves the page as it is.
    if (const int page = PageNumber->Text().toInt(); document_ && page > 0) TurnTo(page);
}

void TPreviewForm::FormKeyDown(TObject*, quint16& key, TShiftState shift) {
    if (key == Key::PageUp || key == Key::PageDown)
        TurnTo(page_ + (key == Key::PageDown ? 1 : -1));
    else if (shift.ctrl && (key == Key::Home || key == Key::End))
        TurnTo(key == Key::Home ? 1 : document_->PageCount());
    else if (shift.ctrl && key == 'P')
        PrintItClick(this);
    else
        return;
    // Reached only when the key was used here; other keys return above unchanged.
    key = 0;
}

void TPreviewForm::ZoomChange(TObject*) {
    // The order must match the items of Zoom, since the item's index selects the value.
    constexpr int zooms[] = {TPageView::FitPageWidth, TPageView::FitWholePage, 50, 75, 100, 150, 200};
    lastZoomIndex = Zoom->ItemIndex();
    Paper->SetZoom(zooms[lastZoomIndex]);
}

void TPreviewForm::PrintItClick(TObject*) { Print(*document_, {.asksUser = true}); }
void TPreviewForm::SaveItClick(TObject*) { SaveAsPdf(*document_); }
