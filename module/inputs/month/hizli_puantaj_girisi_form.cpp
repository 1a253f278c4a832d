/*
 * Lets the clerk type numbers for many employees and several items in one grid and stores them in
 * one batch. The first page selects employees and a wage code, the second the items, and entering
 * the third rebuilds the grid from the database. Each number has a hidden mark beside it.
 * ChangeCell sets the mark together with hasInput_, and StoreRow writes only marked cells. The
 * rows carry their own employee number, so the clerk may reorder them freely before he stores.
 */
#include "module/inputs/month/hizli_puantaj_girisi_form.h"

#include <QRegularExpression>
#include "framework/controls/code_name.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/inputs/input_windows.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/field_note.h"
#include "platform/controls/standard.h"
#include "framework/controls/rehber_btn.h"
#include "module/common/payroll_session.h"
#include "framework/data/sql.h"
#include "framework/data/unsaved_input.h"
#include "framework/grids/zel_comp_grid.h"
#include "framework/reports/selection_sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/range_end.h"
#include "framework/foundation/amounts.h"
#include "module/common/questions.h"
#include "platform/controls/range_controls.h"

#include "module/inputs/month/hizli_puantaj_girisi_form.form.inc"

namespace {

const ProgramForm<THizliPuantajGirisiFrm> registration;

enum TextNo {
    DutyText = 274,
    FailedText = 1695,
    DoneText = 1735,
    StoreText = 1892,
    CopyCellText = 1893,
    CopyRowText = 1894
};

const QString LineBreak = u"\r\n"_s;
// These marks stand in the hidden column behind each item's column. It is empty if the employee has no such payroll
// line.
const QString UnchangedMark = u"0"_s, ChangedMark = u"1"_s;

// Item 0 has its number in column 1 and its mark in column 2, item 1 has them in 3 and 4. Halving
// a value column gives the item back: 3 / 2 is 1. For the number of items the result is the column
// count, as 2 items need columns 0 to 4.
int ValueColumn(size_t item) { return 2 * int(item) + 1; }
bool IsValueColumn(int col) { return col % 2 == 1; }

QString CellText(double number) { return FloatToFixedText(number, AmountDecimals(), false); }

QString KindCaption(const TKYKMItem& item, double LineAmounts::*typed) {
    static const std::map<char, QString> units = {{'A', u"(Ay)"_s},     {'G', u"(Gün)"_s},  {'H', u"(Harcırah)"_s},
                                                  {'M', u"(Miktar)"_s}, {'S', u"(Saat)"_s}, {'U', u"(Ücret Nevi)"_s}};
    // Looking up a letter without a unit throws, so each letter in ValueMultipliers needs an entry
    // in the table above.
    return item.DegerEnabled() ? units.at(item.Carpan) : typed == &LineAmounts::neti ? u"(Neti)"_s : u"(Tutar)"_s;
}

TLookup EmployeesOfMonthLookup() {
    const CompanyMonth month = CompanyMonth::Current();
    return {.table = u"SICILAYOTRBORDRO"_s,
            .columns = {{u"SICILNO"_s, GetIdText(154)}, {u"SOYADI"_s, GetIdText(280)}, {u"ADI"_s, GetIdText(164)}},
            .title = GetIdText(387),
            .restriction = Sql(u"ISYERI = %1 AND %2", month.company, WorksIn(u"SICILAYOTRBORDRO"_s, month))};
}

}  // namespace

void THizliPuantajGirisiFrm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // Both handlers must be in place before the first LoadItems, as the check lists are filled and
    // emptied only through them. Types 1 to 4 belong to the lists 0 to 3.
    info_.OnAfterAddKYKMItem = [this](const TKYKMItem& item) {
        ItemLists().at(size_t(item.Tip - 1))->Items()->Add(item.KYKMAd);
    };
    info_.OnClearKYKMItems = [this] {
        for (TCheckListBox* list : ItemLists()) list->Clear();
    };
    pcHizliPuantaj->SetActivePage(tsOnSorgu);
}

void THizliPuantajGirisiFrm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(247); }

bool THizliPuantajGirisiFrm::HasUnsavedInput() {
    // Closes an open cell first, so that a number which is still being typed counts as input too.
    ncgPuantajGiris->ClearActiveControl();
    return hasInput_;
}

// --- Pages ---

void THizliPuantajGirisiFrm::pcHizliPuantajChanging(TObject*, bool& AllowChange) {
    // The first page can be left only with a wage code that exists in the month. The other pages
    // can be left freely unless there is input, which the clerk must then agree to lose.
    AllowChange =
        pcHizliPuantaj->ActivePage() == tsOnSorgu ? CheckWageCode() : !HasUnsavedInput() || ConfirmDiscardingInput();
    if (AllowChange) SetHasInput(false);
}

// Opens a page without the checks of pcHizliPuantajChanging. The change handler is called here
// because setting the page from code does not raise it.
void THizliPuantajGirisiFrm::ShowPage(TTabSheet* page) {
    pcHizliPuantaj->SetActivePage(page);
    pcHizliPuantajChange(pcHizliPuantaj);
}

void THizliPuantajGirisiFrm::pcHizliPuantajChange(TObject*) {
    if (pcHizliPuantaj->ActivePage() == tsOnSorgu) return sicilno1->SetFocus();
    // The clerk may go straight from the first page to the grid, so the items are loaded for both
    // pages.
    LoadItems();
    if (pcHizliPuantaj->ActivePage() == tsSahaSecimi) return cbKazanclar->SetFocus();
    SelectItems();
    if (info_.SelectedKYKMList.empty()) {
        // This runs the present method again for the item page, which ends after setting the
        // focus. The note must come after it.
        ShowPage(tsSahaSecimi);
        return ShowNoteAt(*cbKazanclar, u"Önce girilecek kalemleri işaretleyiniz."_s);
    }
    BuildColumns();
    FillRows();
    // Filling the grid is not input. This also hides the store button until a cell is changed.
    SetHasInput(false);
    // Copying to other rows makes sense only with more than one employee.
    Yansitma->SetVisible(employees_ > 1);
    sicilNo->SetText({});
    pbDurum->SetPosition(0);
    if (employees_ == 0) ShowNoteAt(*ncgPuantajGiris, u"Seçiminize uyan personel yok. Seçimi değiştiriniz."_s);
    ncgPuantajGiris->MoveTo(ValueColumn(0), 1);
    ncgPuantajGiris->SetFocus();
}

// --- Selecting the employees ---

bool THizliPuantajGirisiFrm::CheckWageCode() {
    const QString code = heskod->Text().trimmed();
    const bool exists = HasRow(
        Sql(u"SELECT HESAPKODU FROM HESAP WHERE %1 AND HESAPKODU = %2", CompanyMonth::Current().Condition(), code));
    if (exists) return true;
    heskod->SetFocus();
    ShowNoteAt(*heskod,
               code.isEmpty() ? u"Önce bir ücret hesap kodu giriniz."_s : u"Bu ayda böyle bir hesap kodu yok."_s);
    return false;
}

void THizliPuantajGirisiFrm::heskodExit(TObject*) {
    // Going on to the employee numbers is allowed with a wrong code, since it is checked again
    // before the page can be left.
    if (ActiveControl() != sicilno1 && ActiveControl() != sicilno2) CheckWageCode();
}

void THizliPuantajGirisiFrm::heskod_rehberClick(TObject*) {
    PickInto(*heskod, WageCodeLookup(CompanyMonth::Current()));
}
void THizliPuantajGirisiFrm::sicilno1Exit(TObject*) { FillRangeEnd(*sicilno1, *sicilno2); }
void THizliPuantajGirisiFrm::sicilno1_rehberClick(TObject*) { PickInto(*sicilno1, EmployeesOfMonthLookup()); }
void THizliPuantajGirisiFrm::sicilno2_rehberClick(TObject*) { PickInto(*sicilno2, EmployeesOfMonthLookup()); }

void THizliPuantajGirisiFrm::GorevRClick(TObject*) {
    // DISTINCT is part of the column's text, so that each duty is listed once however many
    // employees have it.
    PickInto(*gorev, {.table = u"SICIL"_s,
                      .columns = {{u"DISTINCT GOREVI"_s, GetIdText(DutyText), ftString}},
                      .title = GetIdText(DutyText),
                      .restriction = BuildWorkplaceFilter()});
}

// An installation can set its own order as a list of columns. Any other text is refused and never sent to the database.
QString THizliPuantajGirisiFrm::EmployeeOrderSql() const {
    // Allows one word with an optional direction. The setting "SOYADI DESC, ADI" passes if both
    // columns exist, while "LEN(ADI)" is refused because of its brackets.
    static const QRegularExpression level(uR"(^\s*(\w+)(\s+(ASC|DESC))?\s*$)"_s,
                                          QRegularExpression::CaseInsensitiveOption);
    if (!MirvalenFlag("HIZLIPUANTAJGIRISSIRALAMA"))
        return QStringList{u" ORDER BY SICILNO"_s, u" ORDER BY SOYADI"_s, u" ORDER BY SSKNO"_s}.value(
            Siralama->ItemIndex());
    const QString own = MirvalenText("HIZLIPUANTAJGIRISSIRALAMA").trimmed();
    // If the setting is switched on but blank, the order is left to the database.
    if (own.isEmpty()) return {};
    TXQuery columns(nullptr);
    // The condition is never true, so this reads the names of the columns without any row.
    columns.RecSQL(u"SELECT * FROM SICILAYOTRBORDRO WHERE 1 = 2"_s);
    for (const QString& part : own.split(u','))
        if (const auto match = level.match(part); !match.hasMatch() || !columns.FindField(match.captured(1))) {
            ShowMessageBox(
                u"Sıralama ayarı hatalı olduğu için personel sicil numarasına göre sıralandı. Devam edebilirsiniz."_s,
                InformationMessage);
            return u" ORDER BY SICILNO"_s;
        }
    return u" ORDER BY "_s + own;
}

// The part of the SELECT that begins with FROM.
QString THizliPuantajGirisiFrm::FromEmployeesSql() const {
    // A filter whose field is blank is skipped, so an empty range end sets no limit. The wage code
    // is never blank here, because CheckWageCode comes first.
    const std::tuple<QString, TKisitTuru, const TZelEdit*> filters[] = {
        {u"SICILNO"_s, IsAtLeast, sicilno1}, {u"SICILNO"_s, IsAtMost, sicilno2}, {u"HESAPKODU"_s, IsEqual, heskod},
        {u"GRUPKODU"_s, IsEqual, grupkod},   {u"KOD_1"_s, IsEqual, kod1},        {u"KOD_2"_s, IsEqual, kod2},
        {u"KOD_3"_s, IsEqual, kod3},         {u"KOD_4"_s, IsEqual, kod4},        {u"KOD_5"_s, IsEqual, kod5},
        {u"DETAYKOD"_s, IsEqual, detaykodu}, {u"GOREVI"_s, IsEqual, gorev}};
    const CompanyMonth month = CompanyMonth::Current();
    // FillRows uses this text twice, for the list of employees and as a subselect for their lines,
    // so both follow the same selection.
    QString select =
        Sql(u"FROM SICILAYOTRBORDRO WHERE %1 AND %2", month.Condition(), WorksIn(u"SICILAYOTRBORDRO"_s, month));
    for (const auto& [column, kind, edit] : filters)
        if (const QString value = edit->Text().trimmed(); !value.isEmpty())
            select += u" AND "_s + ColumnCondition(column, kind, QuotedSQLStr(value));
    return select;
}

// --- Selecting the items ---

std::array<TCheckListBox*, 4> THizliPuantajGirisiFrm::ItemLists() const {
    return {cbKazanclar, cbYardimlar, cbKesintiler, cbMuafiyetler};
}

// A list and its buttons share a parent, which is how the button finds its list. The result is
// used without a test, so the button must stand beside one of the four lists.
TCheckListBox& THizliPuantajGirisiFrm::ListAbove(TObject* button) const {
    const auto lists = ItemLists();
    return **std::ranges::find_if(lists, [&](const TCheckListBox* list) {
        return list->Parent()->ContainsControl(static_cast<TControl*>(button));
    });
}

void THizliPuantajGirisiFrm::btnHepsiClick(TObject* Sender) { ListAbove(Sender).CheckAll(true); }
void THizliPuantajGirisiFrm::btnHicbiriClick(TObject* Sender) { ListAbove(Sender).CheckAll(false); }

void THizliPuantajGirisiFrm::ItemListDblClick(TObject* Sender) {
    auto& list = dynamic_cast<TCheckListBox&>(*Sender);
    // The index is negative if no entry is selected.
    if (list.ItemIndex() >= 0) list.SetChecked(list.ItemIndex(), !list.Checked(list.ItemIndex()));
}

void THizliPuantajGirisiFrm::LoadItems() {
    const QString code = heskod->Text().trimmed();
    // Loading clears the check lists. Skipping it for the same code keeps the clerk's ticks while
    // he moves between the pages.
    if (code == loadedCode_) return;
    info_.PrepareKYKMList(code);
    loadedCode_ = code;
}

void THizliPuantajGirisiFrm::SelectItems() {
    // TypedColumn depends on this choice, so it has to be made before the columns are built and
    // the rows are filled.
    info_.Brut = rbBrutNet->ItemIndex() == 0;
    info_.SelectedKYKMList.clear();
    // One iterator runs through KYKMList while the four lists are walked in turn. With 5 earnings,
    // the first entry of the second list is item 5 of KYKMList. This holds only while the lists
    // and KYKMList are both ordered by type, and no unticked entry may skip the step.
    auto item = info_.KYKMList.begin();
    for (const TCheckListBox* list : ItemLists())
        for (int i = 0; i < list->Items()->Count(); ++i, ++item)
            if (list->Checked(i)) info_.SelectedKYKMList.push_back(item->get());
}

// --- The grid ---

void THizliPuantajGirisiFrm::BuildColumns() {
    // A column is as wide as the longer of its two title lines plus margins, but not narrower than
    // the least width.
    constexpr int nameWidth = 240, leastWidth = 96, margins = 20;
    TZelCompGrid& grid = *ncgPuantajGiris;
    grid.StrColumns()->Clear();
    grid.SetColCount(ValueColumn(info_.SelectedKYKMList.size()));
    grid.SetColWidths(0, nameWidth);
    grid.SetCells(0, 0, u"Sicil No"_s + LineBreak + u"Adı Soyadı"_s);
    for (const TKYKMItem* item : info_.SelectedKYKMList) {
        const QString kind = KindCaption(*item, info_.TypedColumn(*item));
        TStrColumn& value = *grid.StrColumns()->Add();
        value.SetTitle(item->KYKMAd + LineBreak + kind);
        value.SetAlignment(TControl::taRightJustify);
        value.SetWidth(
            std::max({leastWidth, TextWidth(item->KYKMAd) + margins, TextWidth(UpperTurkish(kind)) + margins}));
        // The hidden column for the mark must follow its value column directly, as ChangeCell and
        // StoreRow look for it there.
        grid.StrColumns()->Add()->SetColVisible(false);
    }
}

void THizliPuantajGirisiFrm::FillRows() {
    TZelCompGrid& grid = *ncgPuantajGiris;
    const QString from = FromEmployeesSql();
    QStringList names;
    QHash<QString, int> rows;
    for (const TXQuery& employee : Rows(u"SELECT SICILNO, ADI, SOYADI "_s + from + EmployeeOrderSql())) {
        names.append(Text(employee, u"SICILNO") + LineBreak + NameOf(employee));
        // The name was added just before, so the size is already the grid row: the first employee
        // gets 1. Row 0 is the heading, which leaves 0 free to mean that an employee isn't listed.
        rows.insert(DatabaseKey(Text(employee, u"SICILNO")), int(names.size()));
    }
    employees_ = int(names.size());
    // The grid keeps one empty row even without employees. The other methods therefore go by
    // employees_ and not by the row count.
    grid.SetRowCount(std::max(employees_, 1) + 1);
    for (int row = 1; row < grid.RowCount(); ++row) {
        grid.ClearRow(row);
        grid.SetCells(0, row, names.value(row - 1));
    }
    const CompanyMonth month = CompanyMonth::Current();
    // One query for each item reads the lines of all employees. Cells without a line stay empty,
    // and so do their marks.
    for (size_t k = 0; const TKYKMItem* item : info_.SelectedKYKMList) {
        const int col = ValueColumn(k++);
        for (const TXQuery& line : Rows(Sql(u"SELECT SICILNO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1 AND %2 AND "
                                            "SICILNO IN (SELECT SICILNO %3)",
                                            month.Condition(), item->Key().Condition(), Raw(from)))) {
            const int row = rows.value(DatabaseKey(Text(line, u"SICILNO")));
            if (row == 0) continue;  // an employee who was hired since the rows were listed
            // The column that is shown here is the same one into which UpdatePuantajRecord later
            // puts the typed number.
            grid.SetCells(col, row, CellText(LineAmounts::OfRow(line).*info_.TypedColumn(*item)));
            grid.SetCells(col + 1, row, UnchangedMark);
        }
    }
}

QString THizliPuantajGirisiFrm::EmployeeNumberAt(int row) const {
    // The first cell holds the number and the name on two lines. Reading the number from there
    // keeps it right after a row has been dragged.
    return ncgPuantajGiris->Cells(0, row).section(LineBreak, 0, 0);
}

void THizliPuantajGirisiFrm::SetHasInput(bool hasInput) {
    hasInput_ = hasInput;
    tbDegKaydet->SetVisible(hasInput);
}

void THizliPuantajGirisiFrm::ChangeCell(int col, int row, const QString& text) {
    // A cell that was only visited has the same text as before and doesn't become a change.
    if (text == ncgPuantajGiris->Cells(col, row)) return;
    // The number is brought into the same form as the stored ones, so that later comparisons of
    // the text work. A cell that was cleared stays empty but is marked as changed.
    ncgPuantajGiris->SetCells(col, row, text.trimmed().isEmpty() ? QString() : CellText(TextToFloat(text)));
    ncgPuantajGiris->SetCells(col + 1, row, ChangedMark);
    SetHasInput(true);
}

void THizliPuantajGirisiFrm::ncgPuantajGirisFindControl(TObject*, int ACol, TWinControl*& Control) {
    // The column with the names gets no editor, and neither does the empty row that stands there
    // without employees.
    if (employees_ > 0 && IsValueColumn(ACol)) Control = editDeger;
}

void THizliPuantajGirisiFrm::ncgPuantajGirisGetDataValue(TObject*, int ACol, int ARow, const QString& Value) {
    // The position is kept for editDegerExit and for the arrow keys, which don't get it from the
    // grid.
    editedCol_ = ACol;
    editedRow_ = ARow;
    editDeger->SetText(Value);
    editDeger->SelectAll();
}

void THizliPuantajGirisiFrm::ncgPuantajGirisSetDataValue(TObject*, int ACol, int ARow, QString& Value) {
    ChangeCell(ACol, ARow, editDeger->Text());
    // Hands the formatted text back, so that the grid does not put the typed one in its place.
    Value = ncgPuantajGiris->Cells(ACol, ARow);
}

// Keeps what was typed when the clerk clicks a button, since the grid would drop it.
void THizliPuantajGirisiFrm::editDegerExit(TObject*) {
    // If the focus goes back to the grid, the grid hands over the value itself through
    // ncgPuantajGirisSetDataValue.
    if (ActiveControl() != ncgPuantajGiris) ChangeCell(editedCol_, editedRow_, editDeger->Text());
}

// The clerk can drag a row by its name, to put the rows into the order of his own list.
void THizliPuantajGirisiFrm::ncgPuantajGirisMouseDown(TObject*, TMouseButton Button, TShiftState, int X, int Y) {
    const TZelCompGrid::Cell cell = ncgPuantajGiris->MouseToCell(X, Y);
    // 0 stands for no dragging. The heading row is 0 as well, so it can't be moved.
    draggedRow_ = Button == TMouseButton::Left && cell.col == 0 ? cell.row : 0;
}

void THizliPuantajGirisiFrm::ncgPuantajGirisMouseUp(TObject*, TMouseButton, TShiftState, int X, int Y) {
    TZelCompGrid& grid = *ncgPuantajGiris;
    // Resets the dragged row at once, so that the next release of the button without a press on a
    // name moves nothing.
    const int from = std::exchange(draggedRow_, 0), to = grid.MouseToCell(X, Y).row;
    if (from < 1 || to < 1 || from == to) return;
    grid.ClearActiveControl();  // closes an open cell, which would stay in its old row
    // Dragging row 2 to row 5 moves rows 3, 4 and 5 up by one and puts the old row 2 into row 5.
    // The loop covers the hidden columns too, since a mark must stay with its number.
    const int step = to > from ? 1 : -1;
    for (int col = 0; col < grid.ColCount(); ++col) {
        const QString dragged = grid.Cells(col, from);
        for (int row = from; row != to; row += step) grid.SetCells(col, row, grid.Cells(col, row + step));
        grid.SetCells(col, to, dragged);
    }
    grid.SetRow(to);
}

// While typing, the arrow keys move up and down the column. Enter and Tab move along the row.
void THizliPuantajGirisiFrm::KeyDown(quint16& key, TShiftState shift) {
    if (pcHizliPuantaj->ActivePage() == tsPuantajGir && shift.HasNoModifiers()) {
        if (key == Key::F5) {
            // The key is cleared so that it isn't handled a second time.
            key = Key::None;
            return tbDegKaydetClick(this);
        }
        if ((key == Key::Down || key == Key::Up) && ActiveControl() == editDeger) {
            // The row stays between the first and the last employee, so the arrow does not leave
            // the list. The range is valid because the editor opens only if there is an employee.
            // The target is calculated before the cell is closed, and closing it keeps the typed
            // number.
            const int row =
                std::clamp(editedRow_ + (std::exchange(key, Key::None) == Key::Down ? 1 : -1), 1, employees_);
            ncgPuantajGiris->ClearActiveControl();
            ncgPuantajGiris->MoveTo(editedCol_, row);
            return;
        }
        if (key == Key::F2 && ActiveControl() == ncgPuantajGiris) return;  // the grid opens the cell
    }
    TPFormChild::KeyDown(key, shift);
}

void THizliPuantajGirisiFrm::sicilno_rehberClick(TObject* Sender) {
    if (!PickInto(*sicilNo, EmployeesOfMonthLookup())) return;
    sicilNoExit(Sender);
    ncgPuantajGiris->SetFocus();
}

void THizliPuantajGirisiFrm::sicilNoExit(TObject*) {
    // Numbers are compared as the database does it, not letter by letter. If none fits, the
    // current row stays.
    for (int row = 1; row <= employees_; ++row)
        if (CompareAsDatabase(EmployeeNumberAt(row), sicilNo->Text().trimmed()) == 0)
            return ncgPuantajGiris->SetRow(row);
}

void THizliPuantajGirisiFrm::CopyToAllRows(int col) {
    SetHasInput(true);
    const QString text = ncgPuantajGiris->Cells(col, ncgPuantajGiris->Row());
    // ChangeCell skips the rows that already show this text, including the one it is copied from,
    // so their marks stay as they were.
    for (int row = 1; row <= employees_; ++row) ChangeCell(col, row, text);
}

void THizliPuantajGirisiFrm::tbTekPuantajYansitClick(TObject*) {
    const int col = ncgPuantajGiris->Col();
    if (!IsValueColumn(col)) return;
    const QString name = info_.SelectedKYKMList[size_t(col / 2)]->KYKMAd;
    // The question names the item and the number, since copying overwrites what the other rows
    // hold.
    if (Agrees(FormatText(GetIdText(CopyCellText), {name + u'(' + ncgPuantajGiris->Text() + u')'}))) CopyToAllRows(col);
    ncgPuantajGiris->SetFocus();
}

void THizliPuantajGirisiFrm::tbTumPuantajYansitClick(TObject*) {
    // One question covers all items. Each column is copied by itself from the current row.
    if (Agrees(GetIdText(CopyRowText)))
        for (size_t k = 0; k < info_.SelectedKYKMList.size(); ++k) CopyToAllRows(ValueColumn(k));
    ncgPuantajGiris->SetFocus();
}

// --- Storing ---

void THizliPuantajGirisiFrm::tbDegKaydetClick(TObject*) {
    // HasUnsavedInput also closes the open cell, so the number typed last is stored too. Without
    // any change the clerk isn't asked.
    if (!HasUnsavedInput() || !Agrees(GetIdText(StoreText))) return;
    const BatchJob job{.logKind = u"PUANTAJ"_s, .doneText = DoneText, .failedText = FailedText};
    // All rows are stored inside one Together. Unless the batch ends as done, the grid keeps its
    // numbers and marks, and the clerk can store again.
    if (RunBatch(*this, job, [this](BatchRun& run) { run.Together([&] { Store(run); }); }) != BatchEnd::Done) return;
    // The input is cleared before the page changes, so the window no longer reports anything
    // unsaved.
    SetHasInput(false);
    ShowPage(tsOnSorgu);
}

void THizliPuantajGirisiFrm::Store(BatchRun& run) {
    const CompanyMonth month = CompanyMonth::Current();
    const TBordroGlobalQueries parameters(month);
    const UnchangedPayroll unchanged;
    // Holds one set for each selected item in the order of the selection, so that StoreRow can use
    // the same index for both. Reading the sets beforehand saves a query for each cell.
    std::vector<QSet<QString>> employeesWithLine;
    for (const TKYKMItem* item : info_.SelectedKYKMList)
        employeesWithLine.push_back(EmployeesWithLine(month, item->Key()));
    pbDurum->SetMax(employees_);
    for (int row = 1; row <= employees_; ++row) {
        try {
            StoreRow(run, row, parameters, employeesWithLine);
        } catch (Exception& error) {
            // The employee is added to the message before the error goes on. It ends the loop, so
            // the rows after this one are not processed.
            error.SetMessage(u"Personel: "_s + EmployeeNumberAt(row) + LineBreak + error.Message());
            throw;
        }
        pbDurum->SetPosition(row);
    }
}

void THizliPuantajGirisiFrm::StoreRow(BatchRun& run, int row, const TBordroGlobalQueries& parameters,
                                      const std::vector<QSet<QString>>& employeesWithLine) {
    const QString number = EmployeeNumberAt(row);
    TXQuery Sicil(nullptr), SicilAy(nullptr);
    // Card and month are read once for the row and serve all of its items.
    info_.PrepareSicilAndSicilAyQuery(Sicil, SicilAy, number);
    bool hasNewDays = false;
    for (size_t k = 0; k < info_.SelectedKYKMList.size(); ++k) {
        const TKYKMItem& item = *info_.SelectedKYKMList[k];
        if (ncgPuantajGiris->Cells(ValueColumn(k) + 1, row) != ChangedMark) continue;
        const double typed = TextToFloat(ncgPuantajGiris->Cells(ValueColumn(k), row));
        // The text is empty in two cases: the employee has no line of the item, or his own wage
        // code lacks it. Either way he gets a note, and no line is created.
        const QString update = employeesWithLine[k].contains(DatabaseKey(number))
                                   ? info_.UpdatePuantajRecord(parameters.xqPerGenel(), Sicil, SicilAy, item, typed)
                                   : QString();
        update.isEmpty() ? run.Note(MissingLineNote(number, item.Key())) : ExecuteSql(update);
        // Notes that an earning was changed whose SSKGun is not H. One such item is enough for the
        // rounding step below.
        hasNewDays |= item.Tip == Earning && item.SSKGun != 'H';
    }
    // Without a row for the month there is nothing that could be settled or grossed up.
    if (!SicilAy.Found()) return;
    // Both steps work on the employee's whole month and not on a single line, so they wait until
    // all his changed items are written. The rounding is settled before the grossing up, and only
    // for a gross wage. The grossing up runs for each listed employee who has a row for the month,
    // even if none of his cells was changed.
    if (hasNewDays && !HasNetWage(SicilAy)) SettleWageRounding(EmployeeMonth::OfRow(SicilAy));
    GrossUpAllKYKLines(SicilAy, parameters.Parameters(), {.WriteWageNets = true, .SpreadOverAllLines = true});
}

#include "moc_hizli_puantaj_girisi_form.cpp"
