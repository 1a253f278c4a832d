/*
 * Shows rows from a query or a list in a grid window and keeps the picked ones in params_, where
 * the caller reads them. FormOlustur sets up the window and then loads the rows at once or, if
 * there are filters, first shows a page for them. Each load recreates the columns, so ticks_,
 * selectable_ and columns_ hold only until the next one. The OK button fills ResultList and sets
 * ReturnValue to 1; any other way of closing leaves it 0.
 */
#include "framework/forms/zel_grid_box.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/forms/grid_box_rows.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/grids/cx_grid_helper.h"
#include "framework/grids/grid_services.h"
#include "platform/controls/canvas.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/standard.h"
#include "platform/grids/cx_grid.h"
#include "framework/forms/zel_grid_box.form.inc"

namespace {

// Above this number of rows the export to Excel first tells the user that it may take long, but it
// still runs.
constexpr int ManyRows = 64000;
constexpr int WidthForFourButtons = 580;
constexpr int WidthForTwoButtons = 300;

TcxGridColumn::TEditor EditorOf(TPropType type) {
    switch (type) {
        case ptDate: return TcxGridColumn::edDate;
        case ptInteger: return TcxGridColumn::edSpin;
        case ptDouble: return TcxGridColumn::edFloatSpin;
        case ptLink: return TcxGridColumn::edHyperLink;
        default: return TcxGridColumn::edText;
    }
}

void SetUpColumn(TcxGridColumn& column, const TGridColumn& definition) {
    column.SetFieldName(definition.FieldName);
    column.SetCaption(definition.Caption.isEmpty() ? definition.FieldName : definition.Caption);
    column.SetEditor(EditorOf(definition.PropertiesType));
    column.SetAlignment(definition.Alignment);
    column.SetVisible(definition.Visible);
    column.SetWidth(definition.Width);
    column.Editing = definition.Edit;
    column.Style = definition.Styles;
    if (definition.PropertiesType == ptDouble) column.DisplayFormat = GetNumberFormatMask(definition.ZDSType);
    if (definition.FooterKind == fkNone) return;
    // The cast relies on both enumerations numbering the kinds alike.
    column.SetSummaryKind(TcxGridColumn::TSummaryKind(definition.FooterKind));
    // A count is a plain number of rows, so it does not get the number mask of the column's
    // values.
    if (definition.FooterKind != fkCount) column.SummaryFormat = GetNumberFormatMask(definition.ZDSType);
    // One column with a footer is enough to switch the footers on for the whole view.
    column.View().SetFooter(true);
    column.View().SetGroupFooters(true);
}

// Returns the same key for all texts that CompareValues regards as equal.
QString KeyOf(const QString& text) { return UpperCaseForDB(text.trimmed()); }

}  // namespace

TfrmZelGridBox::TfrmZelGridBox(const TZelGridBoxParams& params)
    : TZelForm(params.AOwner, -1, params.ZelvarProgramNo), params_(params) {
    // The copied parameters may still hold the outcome of an earlier showing, which would look
    // like a pick if the user cancels.
    params_.ReturnValue = 0;
    params_.ResultList.clear();
}

// With filters the result is never null, because rows are read only when the user leaves the
// filter page. Without them it is null if LoadRows refuses for lack of columns or a source; a
// query that finds no rows still gives a window.
std::unique_ptr<TfrmZelGridBox> TfrmZelGridBox::FormOlustur(const TZelGridBoxParams& GP) {
    std::unique_ptr<TfrmZelGridBox> box(CreateComponent<TfrmZelGridBox>(GP));
    box->SetUpWindow();
    box->SetUpView();
    if (!GP.Filters.empty()) {
        box->BuildFilterPage();
        return box;
    }
    // The table panel has to leave its page before the page control is hidden, or it would vanish
    // with it.
    box->pnlTablo->SetParent(box.get());
    box->pgcZelGridBox->Hide();
    return box->LoadRows() ? std::move(box) : nullptr;
}

TcxGridTableView& TfrmZelGridBox::View() const { return *Grd->View(); }

void TfrmZelGridBox::SetUpWindow() {
    // A negative maximum means no limit, so it also counts as many. Only a maximum of exactly 1
    // makes the buttons for ticking and clearing all rows pointless.
    const bool ticksMany = params_.SelectionField && params_.MaxAllowedSelection != 1;
    SetCaption(params_.Caption);
    tsKisit->SetCaption(GetTextById(-6623));
    tsTablo->SetCaption(GetTextById(-1677));
    btnNextToTable->SetCaption(GetTextById(-6245));
    btnTumunuSec->SetCaption(GetTextById(-5684));
    btnTumunuKaldir->SetCaption(GetTextById(-5953));
    btnTamam->SetCaption(GetTextById(-44));
    btnVazgec->SetCaption(GetTextById(-37));
    pPasteFromClipBorad->SetCaption(GetTextById(-6811));
    SetBorderStyle(params_.FormBorderStyle);
    pnlBottom->SetVisible(params_.ShowButtons);
    btnTumunuSec->SetVisible(ticksMany);
    btnTumunuKaldir->SetVisible(ticksMany);
    // The width asked for is raised if the buttons would not fit: 400 becomes 580 with four
    // buttons, but stays 400 with two or none.
    const int least = !params_.ShowButtons ? 0 : ticksMany ? WidthForFourButtons : WidthForTwoButtons;
    SetWidth(std::max(params_.Width, least));
    SetHeight(params_.Height);
    mniGruplama->SetCaption(GetTextById(872, 4));
    mniGruplama->SetChecked(params_.GroupByBox);
    if (!params_.GroupByBox) PopupMenu1->Items()->Remove(mniGruplama);  // it would hide the item that all grids have
    pPasteFromClipBorad->SetVisible(params_.SelectionField);
}

void TfrmZelGridBox::SetUpView() {
    TcxGridTableView& view = View();
    if (params_.ViewTag == UntouchedTag) view.Tag = UntouchedTag;
    view.Editing = params_.SelectionField;
    view.IncSearch = true;
    view.HideSelection = params_.HideSelection;
    view.KeyFieldNames = params_.GetKeyFields();
    view.SetFilterCaseInsensitive(true);
    view.SetIndicator(true);
    view.SetGroupByBox(params_.GroupByBox);
    view.SetFilterRow(params_.FilterRow);
    view.SetCellAutoHeight(params_.CellAutoHeight);
    // The handlers are set once but read ticks_ and selectable_ when they run, so they stay right
    // after a new load has replaced the columns.
    view.OnEditing = [this](TObject*, int record, TcxGridColumn* column, bool& allow) {
        if (column == ticks_) allow = IsSelectable(record);
    };
    view.OnCustomDrawCell = [this](TObject*, TCanvas& canvas, const QRect&, int record, TcxGridColumn* column, bool&) {
        if (const TGridColumn* definition = DefinitionOf(column)) definition->DrawCell(canvas, View(), record);
        if (!IsSelectable(record) && !View().IsHighlighted(record)) canvas.Brush()->Color = clSilver;
    };
    view.OnCellClick = [this](TObject*, int record, TcxGridColumn* column) {
        if (const TGridColumn* definition = DefinitionOf(column)) definition->CellClick(View(), record);
    };
    // With check boxes a double click does not close the window, since the ticks and not the
    // clicked row decide what is returned.
    if (params_.DblClkOk && !params_.SelectionField)
        view.OnCellDblClick = [this](TObject*, int, TcxGridColumn*) { btnTamamClick(btnTamam); };
    if (params_.ShowDefaultPopUp)
        TCustomCxGridHelper(*Grd).GenerateDefaultPopup(true);
    else
        Grd->SetPopupMenu(nullptr);
}

// --- Filters ---

void TfrmZelGridBox::BuildFilterPage() {
    tsTablo->SetTabVisible(false);
    const auto add = [this]<class Control>(Control* control, const QString& name) {
        control->SetName(name);
        control->SetParent(tsKisit);
        return control;
    };
    for (TGridFilter& filter : params_.Filters) {
        const auto column = std::ranges::find_if(
            params_.Columns, [&](const TGridColumn& any) { return CompareValues(any.FieldName, filter.FieldName); });
        filter.ColumnIndex = column == params_.Columns.end() ? -1 : int(column - params_.Columns.begin());
        // Every filter gets an entry, even one without a column, so that filterEdits_[i] belongs
        // to params_.Filters[i].
        TEdit*& edit = filterEdits_.emplace_back();
        if (filter.ColumnIndex < 0) continue;
        add(new TLabel(this), u"txt"_s + filter.FieldName + u"_L"_s)->SetCaption(filter.Caption);
        edit = add(new TEdit(this), u"txt"_s + filter.FieldName);
        // Only the first edit takes the focus; from then on the active control is neither null nor
        // the button.
        if (!ActiveControl() || ActiveControl() == btnNextToTable) SetActiveControl(edit);
        if (!filter.OnRehberCall) continue;
        TRehberBtn* const button = add(new TRehberBtn(this), u"rhb"_s + filter.FieldName);
        button->SetBeside(true);
        button->SetLUCustomEdit(edit);
        button->LoadLookUpIcon();
        button->OnClick = filter.OnRehberCall;
    }
    pnlBottomKisit->SetTabOrder(tsKisit->ControlCount());
}

void TfrmZelGridBox::btnNextToTableClick(TObject*) {
    // A filter without an edit gets an empty value. This runs on each visit to the filter page, so
    // changed texts lead to a fresh load.
    for (size_t i = 0; i < filterEdits_.size(); ++i)
        params_.Filters[i].FilterValue = filterEdits_[i] ? filterEdits_[i]->Text() : QString();
    if (!LoadRows()) return;
    tsTablo->SetTabVisible(true);
    pgcZelGridBox->SetActivePage(tsTablo);
    Grd->SetFocus();
}

// --- Rows ---

bool TfrmZelGridBox::LoadRows() {
    // Both a column source and a row source are needed. A query without column definitions passes
    // only if AutoCreateColumns is set.
    if ((params_.Columns.empty() && !params_.AutoCreateColumns) ||
        (params_.SQL.isEmpty() && params_.ListSource.empty())) {
        ShowMessageBox(GetTextById(-7033), InformationMessage);
        return false;
    }
    // Reading comes before the old columns are deleted, so an error raised here leaves the table
    // of an earlier load as it was.
    GridBoxRows rows = ReadGridBoxRows(params_);
    TcxGridTableView& view = View();
    SetUpColumns(rows.columns);
    size_t next = 0;
    view.AppendRecords(int(rows.records.size()), [&](std::vector<Variant>& record) {
        record = std::move(rows.records[next++]);
        return true;
    });
    // The ticks can be set only now, as they are values in the records just appended.
    PreSelect();
    view.FullExpand();
    if (params_.ApplyBestFit) view.ApplyBestFit();
    view.SetColumnAutoWidth(params_.ColumnAutoWidth);
    TCustomCxGridHelper(*Grd).LoadLayoutGrid();
    // The first shown row need not be record 0, because grouping or sorting can change the order.
    if (!view.Rows().Records().empty()) view.FocusRecord(view.Rows().Records().front());
    return true;
}

void TfrmZelGridBox::SetUpColumns(const std::vector<TGridColumn>& definitions) {
    TcxGridTableView& view = View();
    // The pointers are dropped before the columns they point to are deleted below.
    ticks_ = selectable_ = nullptr;
    columns_.clear();
    while (view.ColumnCount() > 0) delete view.Column(0);
    TFieldDefs fields;
    for (const TGridColumn& column : definitions)
        fields.push_back({column.FieldName, column.FieldType, column.FieldSize});
    view.BindFields(fields);
    if (params_.SelectionField) {
        // The check box column is created first and so stands left of the data columns. It is not
        // in columns_, which keeps columns_[i] in step with definitions[i].
        ticks_ = view.CreateColumn();
        MakeCheckBoxColumn(*ticks_);
        ticks_->SetCaption(GetTextById(5589, 0));
        ticks_->SetWidth(params_.SelectionFieldWidth);
        ticks_->Editing = true;
        ticks_->Filtering = params_.FilterSelectionField;
        ticks_->Moving = ticks_->Sorting = false;
    }
    for (const TGridColumn& definition : definitions) {
        TcxGridColumn* const column = columns_.emplace_back(view.CreateColumn());
        SetUpColumn(*column, definition);
        // Grouping works by dragging a column header to the box, so the group box needs movable
        // columns even if ColumnMoving is off.
        column->Moving = params_.ColumnMoving || params_.GroupByBox;
    }
    // Levels are assigned from the outside in, whatever the order of the definitions. If column 0
    // has GroupIndex 1 and column 2 has GroupIndex 0, column 2 is grouped first. Negative indexes
    // match no level and leave the column ungrouped.
    for (int level = 0; level < int(definitions.size()); ++level)
        for (size_t i = 0; i < definitions.size(); ++i)
            if (definitions[i].GroupIndex == level) columns_[i]->SetGroupIndex(level);
    // Without a value to compare with, selectable_ stays null and IsSelectable accepts all rows.
    if (!params_.SelectableInfoTrueValue.isEmpty()) selectable_ = ColumnOfField(params_.SelectableInfoFieldName);
}

TcxGridColumn* TfrmZelGridBox::ColumnOfField(const QString& fieldName) const {
    const int index = fieldName.isEmpty() ? -1 : View().IndexOfField(fieldName);
    return index < 0 ? nullptr : View().Column(index);
}

// Matching goes by field name, since positions change when the user moves columns. The result is
// null for a column without a definition, and callers must test for that.
const TGridColumn* TfrmZelGridBox::DefinitionOf(const TcxGridColumn* column) const {
    const auto found = std::ranges::find_if(
        params_.Columns, [&](const TGridColumn& any) { return SameName(any.FieldName, column->FieldName()); });
    return found == params_.Columns.end() ? nullptr : &*found;
}

QString TfrmZelGridBox::TextOf(int record, const TcxGridColumn& column) const {
    return View().ValueOf(record, column).ToText();
}

// --- Check boxes ---

bool TfrmZelGridBox::IsSelectable(int record) const {
    return !selectable_ || CompareValues(TextOf(record, *selectable_), params_.SelectableInfoTrueValue);
}

// A list of preselected values takes precedence over the default for all rows. With the list "a1",
// a row whose ReturnField is "A1" is ticked and one with "B2" is not, as both sides are
// upper-cased. If ReturnField has no column, a list that is not empty ticks nothing.
void TfrmZelGridBox::PreSelect() {
    if (!ticks_) return;
    QSet<QString> wanted;
    for (const QString& value : params_.PreSelectedList) wanted.insert(UpperTurkish(value));
    const TcxGridColumn* const returned = ColumnOfField(params_.ReturnField);
    const ViewUpdate update(View());
    for (int record = 0, column = ticks_->Index(); record < View().RecordCount(); ++record)
        View().SetValue(record, column,
                        wanted.isEmpty() ? params_.SelectionFieldDefaultValueForAll
                                         : returned && wanted.contains(UpperTurkish(TextOf(record, *returned))));
}

// Rows that are not shown keep their ticks, and so do rows that are not selectable. An empty
// function means that no further condition applies.
void TfrmZelGridBox::SetTicksOfShownRows(bool ticked, const std::function<bool(int)>& which) {
    if (!ticks_) return;
    // This is a copy, so the loop does not depend on what writing the ticks does to the shown
    // rows.
    const std::vector<int> shown = View().Rows().Records();
    const ViewUpdate update(View());
    for (const int record : shown)
        if (IsSelectable(record) && (!which || which(record))) View().SetValue(record, ticks_->Index(), ticked);
}

void TfrmZelGridBox::btnTumunuSecClick(TObject*) { SetTicksOfShownRows(true); }
void TfrmZelGridBox::btnTumunuKaldirClick(TObject*) { SetTicksOfShownRows(false); }

void TfrmZelGridBox::pPasteFromClipBoradClick(TObject*) {
    // The pasted lines are compared with the column defined right after the selectable_ one, or
    // with the first column if there is none. If selectable_ is the last column, nothing is left
    // to compare and the command does nothing.
    const auto compared = selectable_ ? std::ranges::find(columns_, selectable_) + 1 : columns_.begin();
    if (compared == columns_.end()) return;
    QSet<QString> lines;
    // Underscores are dropped here and in the cells, and KeyOf trims the carriage return of
    // Windows line ends. The line "ab_1" thus finds the cell "AB1".
    for (QString line : Clipboard().AsText().split(u'\n')) lines.insert(KeyOf(line.remove(u'_')));
    // A line break at the end of the text gives an empty line, which would otherwise tick all rows
    // with an empty cell.
    lines.remove({});
    SetTicksOfShownRows(true,
                        [&](int record) { return lines.contains(KeyOf(TextOf(record, **compared).remove(u'_'))); });
}

// --- Closing the window ---

std::vector<std::vector<TGridRow>> TfrmZelGridBox::PickedRows() const {
    // These are the columns whose texts go into each returned row. If ReturnField names no column,
    // the list stays empty and no rows are returned.
    std::vector<TcxGridColumn*> returned;
    if (params_.ReturnRow) {
        returned = columns_;
        if (ticks_) returned.insert(returned.begin(), ticks_);
    } else if (TcxGridColumn* const column = ColumnOfField(params_.ReturnField)) {
        returned = {column};
    }
    std::vector<std::vector<TGridRow>> rows;
    const int selected = View().FirstSelected();
    for (int record = 0; record < View().RecordCount() && !returned.empty(); ++record) {
        // With check boxes all ticked records count, even those that are not shown at the moment;
        // without them only the selected one does.
        if (ticks_ ? !TcxGridColumn::IsChecked(View().ValueOf(record, *ticks_)) : record != selected) continue;
        std::vector<TGridRow>& row = rows.emplace_back();
        for (const TcxGridColumn* column : returned) row.push_back({column->FieldName(), TextOf(record, *column)});
    }
    return rows;
}

void TfrmZelGridBox::btnTamamClick(TObject*) {
    std::vector<std::vector<TGridRow>> rows = PickedRows();
    // With a maximum of 2 and three ticked rows the message appears and the window stays open with
    // its ticks; with -1 any number passes.
    if (const int most = params_.MaxAllowedSelection; most >= 0 && int(rows.size()) > most) {
        ShowMessageBox(FormatText(u"Maksimum %s seçim sayısı aşıldı!"_s, {QString::number(most)}), InformationMessage);
        return;
    }
    params_.ResultList = std::move(rows);
    params_.ReturnValue = 1;
    Close();
}

void TfrmZelGridBox::btnVazgecClick(TObject*) { Close(); }

void TfrmZelGridBox::FormClose(TObject*, TCloseAction& Action) {
    // The final size goes into params_, so the caller can read it along with the result.
    params_.Width = Width();
    params_.Height = Height();
    // A modal window must outlive its closing, because the caller still reads Params() from it.
    // Otherwise nobody waits for it and it frees itself.
    if (!params_.ShowModal) Action = caFree;
}

// --- Menu ---

void TfrmZelGridBox::mniGruplamaClick(TObject*) {
    // The new state is worked out here from the item's present one, and the group box and the
    // columns then follow it.
    const bool groups = !mniGruplama->Checked();
    mniGruplama->SetChecked(groups);
    View().SetGroupByBox(groups);
    for (TcxGridColumn* column : columns_) column->Moving = groups || params_.ColumnMoving;
}

void TfrmZelGridBox::pExceleGonerClick(TObject*) {
    if (!MaySendGridToExcel()) return;
    if (View().RowCount() > ManyRows)
        ShowMessageBox(u"Gösterilecek kayıt sayısı çok fazla olduğu için işlem uzun sürebilir"_s, InformationMessage);
    // A handler in the parameters replaces the standard export.
    if (params_.SentToExcel)
        params_.SentToExcel();
    else
        SendGridToExcel(View());
}

void TfrmZelGridBox::pHtmlGonderClick(TObject*) { SendGridToHtml(View()); }

#include "moc_zel_grid_box.cpp"
