/*
 * Lets the user edit cell formats in a modal window and applies the differences to the selection.
 * Ask shows the first cell's style in the controls, reads them back at once and reads them again
 * after OK. Fields that differ between the two readings are written to the selected cells. Both
 * readings pass through the same controls, so details that the controls can't show don't count as
 * changes.
 */
#include "platform/workbook/format_cells_form.h"

#include <QPointer>

#include "platform/controls/standard.h"
#include "platform/workbook/format_cells_form.form.inc"

namespace {

// Compares the two readings with each other and not with the cell. If only bold was switched on, a
// cell of size 14 keeps its size, even if the window showed 10.
void CopyChangedFields(CellStyle& style, const CellStyle& before, const CellStyle& after) {
    const auto copyFields = [&](auto... fields) {
        ((before.*fields != after.*fields ? void(style.*fields = after.*fields) : void()), ...);
    };
    const auto copyFontFields = [&](auto... fields) {
        ((before.font.*fields != after.font.*fields ? void(style.font.*fields = after.font.*fields) : void()), ...);
    };
    copyFields(&CellStyle::numberFormat, &CellStyle::horizontal, &CellStyle::vertical, &CellStyle::wordWrap,
               &CellStyle::borders);
    copyFontFields(&CellFont::name, &CellFont::size, &CellFont::color, &CellFont::bold, &CellFont::italic,
                   &CellFont::underline, &CellFont::strikeOut);
    // The pattern is reset only along with a new background, so other changes leave a patterned
    // fill as it is.
    if (before.background == after.background) return;
    style.background = after.background;
    style.pattern = 0;
}

}  // namespace

void TFormatCellsForm::Ask(TdxSpreadSheetTableView& view) {
    if (view.Cells().ProtectionPassword) throw ESpreadSheetError(u"Sayfa korumalı. Önce korumayı kaldırınız."_s);
    // The selection must hold at least one area, because its front is read below.
    if (view.Selection().empty()) view.Select(CellArea());
    // The view can be destroyed while the modal window is open. The pointer is then null, and
    // nothing is applied.
    const QPointer<TdxSpreadSheetTableView> alive(&view);
    const std::unique_ptr<TFormatCellsForm> form(CreateComponent<TFormatCellsForm>(nullptr));
    const std::vector<CellArea> selection = view.Selection();
    form->ShowStyle(view.Cells().Style(selection.front().first));
    // Must be read before the user edits. A cell with a line only at the bottom is read back with
    // that line on all sides, so comparing with the cell's own style would report a change.
    const CellStyle before = form->EnteredStyle();
    if (form->ShowModal() != mrOk || !alive) return;
    const CellStyle after = form->EnteredStyle();
    for (const CellArea& area : selection)
        view.Cells().Format(area, [&](CellStyle& style) { CopyChangedFields(style, before, after); });
}

void TFormatCellsForm::ShowStyle(const CellStyle& style) {
    Code->SetText(style.numberFormat);
    Across->SetItemIndex(int(style.horizontal));
    Down->SetItemIndex(int(style.vertical));
    Wraps->SetChecked(style.wordWrap);
    FontName->SetText(style.font.name);
    FontSize->SetText(QString::number(style.font.size));
    FontColor->SetSelected(style.font.color);
    Bold->SetChecked(style.font.bold);
    Italic->SetChecked(style.font.italic);
    Underline->SetChecked(style.font.underline);
    StrikeOut->SetChecked(style.font.strikeOut);
    Border->SetItemIndex(int(style.borders[BottomSide].style));
    // The default entry stands for no fill here. EnteredStyle turns it back into clNone, and for
    // the font color into black.
    FillColor->SetSelected(style.Fill() == clNone ? clDefault : style.Fill());
}

CellStyle TFormatCellsForm::EnteredStyle() const {
    const auto colorIn = [](const TColorBox& box, TColor usual) {
        return box.Selected() == clDefault ? usual : box.Selected();
    };
    CellStyle style{.font = {FontName->Text().trimmed(), FontSize->Text().toInt(), Bold->Checked(), Italic->Checked(),
                             Underline->Checked(), StrikeOut->Checked(), colorIn(*FontColor, clBlack)},
                    .numberFormat = Code->Text(),
                    .horizontal = HorizontalAlignment(Across->ItemIndex()),
                    .vertical = VerticalAlignment(Down->ItemIndex()),
                    .wordWrap = Wraps->Checked(),
                    .background = colorIn(*FillColor, clNone)};
    style.borders.fill({LineStyle(Border->ItemIndex())});
    return style;
}

void TFormatCellsForm::OkClick(TObject*) {
    // A text that isn't a whole number is read as 0 and refused here. ModalResult isn't set then,
    // so the window stays open.
    if (EnteredStyle().font.size < 1) {
        FontSize->SetFocus();
        throw EConvertError(u"Yazı boyutu 1 ile 99 arasında bir sayı olmalıdır."_s);
    }
    ModalResult = mrOk;
}
