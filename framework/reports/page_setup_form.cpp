/*
 * Edits the page set-up of a classic book through a working copy, choices_. FormShow fills it from
 * the book and then from the set-up stored under ReportUnqId, and ShowChoices puts it into the
 * controls. ReadChoices takes the controls back, and ApplyChoices merges the result with what the
 * book has at that moment. In choices_ an empty header or footer means that the user has entered
 * none, while a blank means that he wants none; both the merging and the storing depend on this
 * difference.
 */
#include "framework/reports/page_setup_form.h"

#include <cmath>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rapor_book_formula_one.h"
#include "platform/controls/standard.h"
#include "platform/runtime/number_text.h"
#include "framework/reports/page_setup_form.form.inc"

namespace {

constexpr int PageSetupProgram = 913;
constexpr int CenterColumn = 1;
constexpr double CentimetresPerInch = 2.54;

// Rounds to two decimals: 0.7 inches are 1.778 cm and give 1.78. ReadChoices compares the edits
// with this same text to find the changed margins.
QString ToCentimetres(double inches) { return FloatToText(std::round(inches * CentimetresPerInch * 100) / 100); }

// Each use of the book goes through here, because the QPointer turns null when the book is
// destroyed. The static_cast relies on SayfaDuzeniGoster, which puts only a TRaporBookFormulaOne
// into Book.
TRaporBookFormulaOne& ClassicBook(TComponent* book) {
    if (!book) Abort();  // the report was closed meanwhile
    return static_cast<TRaporBookFormulaOne&>(*book);
}

// Passes the column first, as the grids' Cells and SetCells expect, whereas the `cells` arrays are
// indexed by row first.
template <class Visit>
void ForEachCell(Visit visit) {
    for (int row = 0; row < HeaderGrid::Rows; ++row)
        for (int col = 0; col < HeaderGrid::Columns; ++col) visit(col, row);
}

}  // namespace

void SayfaDuzeniGoster(IRaporBook& book, const QString& reportCaption, const QString& reportUnqId) {
    if (!book.IsClassic()) return;
    // The form has no owner, so this pointer alone frees it after ShowModal.
    const std::unique_ptr<TPrinterForm> form(CreateComponent<TPrinterForm>(nullptr));
    form->Book = &dynamic_cast<TRaporBookFormulaOne&>(book);
    // Must be set before ShowModal, because FormShow picks the caption up from this cell as the
    // default header.
    form->HeaderCells->SetCells(CenterColumn, 0, reportCaption);
    form->ReportUnqId = reportUnqId;
    form->ShowModal();
}

void TPrinterForm::FormCreate(TObject*) {
    // The order matters: index 1 is the footer for ChosenGrid, and index 1 of PageOrder below
    // means left to right.
    for (const int text : {-111, -113}) Which->Items()->Add(GetIdText(text));
    for (const int text : {-128, -129}) PageOrder->Items()->Add(GetIdText(text));
    for (TStringGrid* grid : {HeaderCells, FooterCells}) grid->MoveTo(0, 0);
    Which->SetItemIndex(0);
    PageOrder->SetItemIndex(0);
}

void TPrinterForm::FormActivate(TObject*) { Session().SetZelvar_Program(PageSetupProgram); }

void TPrinterForm::FormShow(TObject*) {
    Pages->SetActivePage(MarginsPage);
    choices_.setup = ClassicBook(Book).Setup();
    // The book's own texts are left out, so that ApplyChoices can tell them from texts that the
    // user entered.
    choices_.setup.header = choices_.setup.footer = QString();
    choices_.header.cells[0][CenterColumn] = HeaderCells->Cells(CenterColumn, 0);
    if (!ReportUnqId.isEmpty()) SayfaDuzeniOku(ReportUnqId, choices_);
    ShowChoices();
    // Taken after the caption and the stored set-up are in place. An untouched default caption
    // thus counts as unchanged and doesn't replace the report's own header.
    OrjHeader = GridToHeaderCode(choices_.header, choices_.options);
    OrjFooter = GridToHeaderCode(choices_.footer, choices_.options);
}

void TPrinterForm::ShowChoices() {
    const PageSetup& setup = choices_.setup;
    TopMargin->SetText(ToCentimetres(setup.topMargin));
    BottomMargin->SetText(ToCentimetres(setup.bottomMargin));
    LeftMargin->SetText(ToCentimetres(setup.leftMargin));
    RightMargin->SetText(ToCentimetres(setup.rightMargin));
    Scale->SetText(QString::number(setup.scale));
    HCenter->SetChecked(setup.centersHorizontally);
    VCenter->SetChecked(setup.centersVertically);
    GridLines->SetChecked(setup.gridLines);
    NoColor->SetChecked(setup.noColor);
    RowHeading->SetChecked(setup.rowHeadings);
    ColHeading->SetChecked(setup.columnHeadings);
    PageOrder->SetItemIndex(setup.leftToRight);
    Options->Items()->Clear();
    // Entry 0 stands for an empty cell, so entry n + 1 belongs to options.All[n]. OptionsSelect
    // clears the cell for entry 0 and when nothing is selected.
    Options->Items()->Add(GetIdText(-149));
    for (const HeaderOptions::Option& option : choices_.options.All) Options->Items()->Add(option.name);
    ForEachCell([this](int col, int row) {
        HeaderCells->SetCells(col, row, choices_.header.cells[size_t(row)][size_t(col)]);
        FooterCells->SetCells(col, row, choices_.footer.cells[size_t(row)][size_t(col)]);
    });
}

void TPrinterForm::ReadChoices() {
    // Accepts numbers from `least` to `most` inclusive, ignoring spaces. A number out of range
    // raises the same exception as unreadable text, so one handler brings the faulty edit into
    // view and passes the exception on, which stops the caller before it applies or stores
    // anything.
    const auto numberIn = [this](TEdit* edit, bool isWhole, int least, int most) {
        try {
            const QString text = edit->Text().remove(u' ');
            const double number = isWhole ? double(TextToIntStrict(text)) : TextToFloatStrict(text);
            if (number >= least && number <= most) return number;
            throw EConvertError(u"%1 ile %2 arasında bir sayı giriniz."_s.arg(least).arg(most));
        } catch (const EConvertError&) {
            Pages->SetActivePage(MarginsPage);
            edit->SetFocus();
            throw;
        }
    };
    constexpr int widestMargin = 10;
    PageSetup& setup = choices_.setup;
    const std::pair<TEdit*, double*> margins[] = {{LeftMargin, &setup.leftMargin},
                                                  {RightMargin, &setup.rightMargin},
                                                  {TopMargin, &setup.topMargin},
                                                  {BottomMargin, &setup.bottomMargin}};
    // A margin of 0.7 inches is shown as 1.78 cm, and reading that back would give about 0.7008
    // inches. The limit of 10 cm also applies to changed margins only.
    for (const auto& [edit, margin] : margins)
        if (edit->Text() != ToCentimetres(*margin))  // an unchanged margin isn't rounded
            *margin = numberIn(edit, false, 0, widestMargin) / CentimetresPerInch;
    setup.scale = int(numberIn(Scale, true, 10, 400));
    setup.centersHorizontally = HCenter->Checked();
    setup.centersVertically = VCenter->Checked();
    setup.gridLines = GridLines->Checked();
    setup.noColor = NoColor->Checked();
    setup.rowHeadings = RowHeading->Checked();
    setup.columnHeadings = ColHeading->Checked();
    setup.leftToRight = PageOrder->ItemIndex() == 1;
    ForEachCell([this](int col, int row) {
        choices_.header.cells[size_t(row)][size_t(col)] = HeaderCells->Cells(col, row);
        choices_.footer.cells[size_t(row)][size_t(col)] = FooterCells->Cells(col, row);
    });
    // Stores a header or footer only if the user has changed it. One that he has emptied is stored as a blank, so that
    // it also replaces the report's own.
    const auto storeIfChanged = [this](QString& own, const HeaderGrid& grid, const QString& before) {
        // Without a change, `own` keeps what FormShow left in it, such as a header from an earlier
        // run.
        if (const QString codes = GridToHeaderCode(grid, choices_.options); codes != before)
            own = codes.isEmpty() ? u" "_s : codes;
    };
    storeIfChanged(setup.header, choices_.header, OrjHeader);
    storeIfChanged(setup.footer, choices_.footer, OrjFooter);
}

// The report keeps its own header and footer unless the user has entered others, now or in an earlier run.
void TPrinterForm::ApplyChoices() {
    PageSetup& applied = ClassicBook(Book).Setup();
    // Works on a copy, so that choices_ keeps its empty and blank texts for SayfaDuzeniSakla.
    PageSetup setup = choices_.setup;
    // With the report's own text "Sales", an empty choice gives "Sales", a blank gives no text,
    // and "Stock" gives "Stock".
    const auto orOwn = [](const QString& chosen, const QString& own) {
        return chosen.isEmpty() ? own : chosen.trimmed().isEmpty() ? QString() : chosen;
    };
    setup.header = orOwn(setup.header, applied.header);
    setup.footer = orOwn(setup.footer, applied.footer);
    // The window has no control for the orientation, so the book's present one is kept.
    setup.landscape = applied.landscape;
    // IV is column 256 (9 * 26 + 22). With neither box checked the report keeps its own titles.
    setup.titles = FirstColumn->Checked() ? u"$A$1:$IV$16384"_s
                   : FirstRow->Checked()  ? u"$A$1:$IV$1"_s
                                          : applied.titles;
    // If the user has changed the scale, the report is no longer fitted to its pages.
    const bool keepsFit = setup.scale == applied.scale;
    setup.fitsToPages = keepsFit && applied.fitsToPages;
    setup.pagesWide = keepsFit ? applied.pagesWide : 0;
    setup.pagesTall = keepsFit ? applied.pagesTall : 0;
    applied = setup;
}

// ReadChoices comes first because it may raise; then the book and the stored set-up stay as they
// were and the window remains open.
void TPrinterForm::OkClick(TObject*) {
    ReadChoices();
    ApplyChoices();
    if (!ReportUnqId.isEmpty()) SayfaDuzeniSakla(ReportUnqId, choices_);
    ModalResult = mrOk;
}

// Also applies changed settings, because the user expects to see them on paper.
void TPrinterForm::PrintItClick(TObject*) {
    const PageSetup before = choices_.setup;
    ReadChoices();
    // The two boxes for the titles aren't part of choices_, so the comparison can't notice them.
    if (choices_.setup != before || FirstRow->Checked() || FirstColumn->Checked()) ApplyChoices();
    // Shows the print dialog and prints the current sheet, not the whole book.
    ClassicBook(Book).FilePrintEx(true, false);
    if (!ReportUnqId.isEmpty()) SayfaDuzeniSakla(ReportUnqId, choices_);
    ModalResult = mrOk;
}

void TPrinterForm::SetUpPrinterClick(TObject*) { ClassicBook(Book).FilePrintSetupDlg(); }

// Any index but 1, even no selection, means the header.
TStringGrid& TPrinterForm::ChosenGrid() const { return Which->ItemIndex() == 1 ? *FooterCells : *HeaderCells; }

void TPrinterForm::WhichClick(TObject*) {
    const bool isFooter = Which->ItemIndex() == 1;
    HeaderCells->SetVisible(!isFooter);
    FooterCells->SetVisible(isFooter);
    NewText->SetCaption(GetIdText(isFooter ? -115 : -136));
}

void TPrinterForm::OptionsSelect(TObject*) {
    ChosenGrid().SetCells(ChosenGrid().Col(), ChosenGrid().Row(),
                          Options->ItemIndex() > 0 ? Options->Text() : QString());
}

// While the editor is open, the grids and the other buttons are disabled, so the text returns to
// the cell it came from. The focus moves last, because its target must be enabled by then.
void TPrinterForm::ShowEditor(bool isOpen) {
    Editor->SetEnabled(isOpen);
    for (TControl* control : std::initializer_list<TControl*>{Which, HeaderCells, FooterCells, Options, NewText,
                                                              PrintIt, SetUpPrinter, Ok, Cancel})
        control->SetEnabled(!isOpen);
    isOpen ? EditorText->SetFocus() : ChosenGrid().SetFocus();
}

void TPrinterForm::NewTextClick(TObject*) {
    EditorText->SetText(ChosenGrid().Cells(ChosenGrid().Col(), ChosenGrid().Row()));
    ShowEditor(true);
}

void TPrinterForm::PlaceholderClick(TObject* Sender) {
    // Must have the order of HeaderOptions::Placeholders: AddDate is at index 2 and adds
    // Placeholders[2]. A sender outside this array would lead past its end.
    const TObject* const buttons[] = {AddPage, AddPages, AddDate, AddTime, AddTitle};
    EditorText->SetText(EditorText->Text() + u' ' +
                        HeaderOptions::Placeholders[std::ranges::find(buttons, Sender) - buttons].toString());
}

void TPrinterForm::ChooseFontClick(TObject*) {
    // A font belongs to a whole column of the header or footer, so it applies to the cells of all
    // its rows. The reference points into choices_, which changes only if the dialog is confirmed.
    PageFont& font = (Which->ItemIndex() == 1 ? choices_.footer : choices_.header).fonts[size_t(ChosenGrid().Col())];
    TFontDialog dialog;
    TFont& chosen = *dialog.Font();
    dialog.MaxFontSize = 99;
    chosen.SetName(font.name);
    chosen.SetSize(int(font.size));
    chosen.SetBold(font.bold);
    chosen.SetItalic(font.italic);
    chosen.SetUnderline(font.underline);
    chosen.SetStrikeOut(font.strikeOut);
    if (dialog.Execute())
        font = {chosen.Name(),   double(chosen.Size()), chosen.Bold(),
                chosen.Italic(), chosen.Underline(),    chosen.StrikeOut()};
}

void TPrinterForm::EditorOkClick(TObject*) {
    const QString text = EditorText->Text();
    // Only a text that isn't in the list yet is translated and added; a known or empty one goes
    // straight into the cell.
    if (!text.isEmpty() && Options->Items()->IndexOf(text) < 0) {
        const QString code = choices_.options.TranslatePlaceholders(text, [](const QString& placeholder) {
            // Any answer but No counts as consent.
            return ShowMessageBox(GetIdText(-157) + placeholder + GetIdText(-158) + placeholder + GetIdText(-159),
                                  QuestionMessage) != mrNo;
        });
        // Both lists grow together, which keeps the offset of one between them.
        choices_.options.All.push_back({text, code});
        Options->Items()->Add(text);
    }
    ChosenGrid().SetCells(ChosenGrid().Col(), ChosenGrid().Row(), text);
    ShowEditor(false);
}

void TPrinterForm::EditorCancelClick(TObject*) { ShowEditor(false); }

void TPrinterForm::PictureChanged(TObject*) {
    CenteringPicture->Invalidate();
    OrderPicture->Invalidate();
}

void TPrinterForm::CenteringPaint(TObject*, TCanvas& canvas) {
    const QRect paper(0, 0, CenteringPicture->Width(), CenteringPicture->Height());
    // In a picture of 100 by 140, the table measures 40 by 56 and starts at 10, 10. Centring moves
    // it to 30 horizontally and to 42 vertically.
    QRect table(QPoint(paper.width() / 10, paper.width() / 10), paper.size() / 2.5);
    if (HCenter->Checked()) table.moveLeft((paper.width() - table.width()) / 2);
    if (VCenter->Checked()) table.moveTop((paper.height() - table.height()) / 2);
    canvas.Rectangle(0, 0, paper.width(), paper.height());
    // Set after the paper is drawn, so that only the table becomes silver.
    canvas.Brush()->Color = clSilver;
    canvas.FillRect(table);
}

void TPrinterForm::OrderPaint(TObject*, TCanvas& canvas) {
    const QSize size(OrderPicture->Width() / 2, OrderPicture->Height() / 2);
    for (int page = 0; page < 4; ++page) {
        // The second page has index 1: it goes to column 1, row 0 when pages run left to right,
        // otherwise to column 0, row 1.
        const QPoint place = PageOrder->ItemIndex() == 1 ? QPoint(page % 2, page / 2) : QPoint(page / 2, page % 2);
        const QRect paper(QPoint(place.x() * size.width(), place.y() * size.height()), size - QSize(2, 2));
        // QRect's right() and bottom() lie inside the rectangle, so a width of 10 from 0 ends at
        // 9; Rectangle takes the edge after it.
        canvas.Rectangle(paper.left(), paper.top(), paper.right() + 1, paper.bottom() + 1);
        canvas.DrawText(paper, QString::number(page + 1),
                        TCanvas::TTextFormats(TCanvas::tfCenter) | TCanvas::tfVerticalCenter);
    }
}
