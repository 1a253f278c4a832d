/*
 * Lets a clerk edit the wage codes of a month and, on further pages, the items of the chosen code.
 * Leaving a key field goes to the stored row with that key or begins a new one. A post or delete
 * begins a save in its before handler and completes it in its after handler, together with the
 * writes that depend on it, such as default items for a new code or recalculated payroll lines for
 * a changed item. Remembered values in the form carry what was known before a post to the code
 * that runs after it.
 */
#include "module/wagecodes/uc_hes_kod_tan_form.h"

#include <QScopeGuard>
#include <optional>

#include "framework/controls/control_text.h"
#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/entry_control.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/data/unsaved_input.h"
#include "framework/data/xquery.h"
#include "framework/forms/form_status_line.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/payroll_text.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/lines/line_amounts.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/shell/mir_main_form.h"
#include "module/wagecodes/script_tanimlama.h"
#include "module/wagecodes/wage_code_items.h"
#include "module/wagecodes/wage_codes.h"
#include "platform/components/type_info.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "module/shell/list_columns.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "module/shell/save_transaction.h"

#include "module/wagecodes/uc_hes_kod_tan_form.form.inc"

namespace {

const ProgramForm<TUcHesKodTanForm> registration;

constexpr int NameText = 164;
constexpr int NotCompletedText = 392;

TXQuery& Sirket() { return *MirMainForm->xqPerGenel; }
// Built from the company's row on each call, so the form keeps no copy of the month that could
// fall behind that row.
WageCodeMonth Month() { return WageCodeMonth(Sirket()); }

bool IsEditing(const TDataSet& query) {
    return query.State() == TDataSetState::Edit || query.State() == TDataSetState::Insert;
}

void Set(const TDataSet& row, const std::vector<std::pair<QStringView, QString>>& values) {
    for (const auto& [column, value] : values) row.FieldByName(column)->SetAsString(value);
}

// An item may be due in one month of the year only, which is YARDIMAYI.
bool IsDueThisMonth(const TDataSet& item) {
    // 0 means that the item isn't tied to a month. With 3 it is due when the company's month is 3,
    // and not when it is 4.
    const int month = Count(item, u"YARDIMAYI");
    return month == 0 || month == Month().month;
}

void SetMonth(const TDataSet& row) {
    Set(row, {{u"AY", QString::number(Month().month)}, {u"YIL", QString::number(Month().year)}});
}

// Fills the combo boxes: each choice shows the text with that number and stores its letter.
void AddChoices(std::initializer_list<TZelComboBox*> boxes, QStringView letters, std::initializer_list<int> texts,
                bool withLetter = false) {
    QStringList items;
    QStringList values;
    for (const int text : texts) {
        // The letter is appended before the text, so items.size() is still the index of the
        // current choice. With the letters AG and the texts 160 and 161, text 160 stores A and
        // text 161 stores G. There must be at least as many letters as texts.
        values.append(letters[items.size()]);
        items.append((withLetter ? values.last() + u'-' : QString()) + GetIdText(text));
    }
    for (TZelComboBox* box : boxes) {
        box->Items()->Append(items);
        box->Values()->Append(values);
    }
}

// --- Tables, whose column titles are the captions of the controls above ---

TControl* ControlOf(const TPanel& fields, const QString& column) {
    // Takes the first control in the panel's list that is bound to the column. Controls without a
    // data link are passed over, and the result is null when none is bound to it.
    for (TControl* control : fields.TabControls())
        if (const TFieldDataLink* link = DataLinkOf(control); link && SameName(link->FieldName(), column))
            return control;
    return nullptr;
}

TStrColumn& AddColumn(TZelvarGrid& table, const QString& field, const QString& title, int leastWidth = 0) {
    constexpr int margins = 14;
    // The grid is widened before the column is added: the fixed columns, those added so far and
    // this one.
    table.SetColCount(table.FixedCols() + table.StrColumns()->Count() + 1);
    TStrColumn& column = *table.StrColumns()->Add();
    column.DataField = field;
    column.SetTitle(title);
    // The title fits even where the least width is smaller. A title 60 wide gives 74, unless the
    // least width is more, such as 200.
    column.SetWidth(std::max(leastWidth, table.ParentForm()->TextWidth(title) + margins));
    return column;
}

// Adds a column for each of these fields that has a control on the page.
void AddColumns(TZelvarGrid& table, const TPanel& fields, const QStringList& names) {
    for (const QString& name : names) {
        TControl* const control = ControlOf(fields, name);
        // One list of names serves pages with different fields, so a name without a control on
        // this page is passed over.
        if (!control) continue;
        TControl* const label = FindLabelOf(*control);
        // A control without a label supplies its own caption, as a check box does. The ampersand
        // marks the shortcut key in a caption and would otherwise show up in the title.
        AddColumn(table, name, PropertyValue(label ? label : control, u"Caption").ToText().remove(u'&')).YesNo =
            dynamic_cast<TCheckBox*>(control);
    }
}

void StoreChanges(TXQuery& query) {
    // Only a changed stored row is posted. A new row stays as it is, because its loss has to be
    // confirmed first.
    if (query.State() == TDataSetState::Edit) query.Post();
}

// Asks before input in a new row is lost. Under another new key the input is kept; it is lost when a stored row with
// that key is shown.
void ConfirmLossOfNewRow(TXQuery& query, const QString& storedRowSql) {
    // The order of the tests matters: the database is read only when there is unsaved input, and
    // the clerk is asked only when a stored row would take its place. Abort also ends the action
    // of the caller.
    if (HasUnsavedInput(query) && HasRow(storedRowSql) && !ConfirmDiscardingInput()) Abort();
}

void GoToPickedRecord(TZelEdit& key, const QString& picked) {
    if (SetControlText(&key, picked) && key.Focused()) key.ParentForm()->FinishActiveControl();
}

void OpenWithTable(TXQuery& query, TZelvarGrid& table, const QString& select) {
    query.Close();
    query.SQL()->SetText(select);
    // The table gets the same select as the query, so that both show the same rows.
    table.SQL()->SetText(select);
    query.Open();
}

// Deletes the multipliers by years of service: otherwise an item that is created again later would pay by them.
void DeleteServiceYearSteps(const QString& condition) { ExecuteSql(u"Delete From HESAPCALSURE Where "_s + condition); }

// Asks before deleting: the database also deletes the item's payroll lines of the month, and an employee without a wage
// code is paid nothing.
void ConfirmLossOfLines(const QString& code, const TDataSet* item) {
    // Without an item, the whole code is to be deleted, and every employee-month with the code
    // counts, whether or not it has lines. With an item, only employees whose line of it has a
    // value or an amount count.
    const int employees = item ? CountEmployeesWithLines(Month(), code, *item)
                               : int(ReadNumber(u"Select Count(*) From SICILAY Where "_s + Month().FilterOf(code)));
    if (employees == 0) return;
    const QString question =
        item ? u"Bu kalemi silerseniz %1 personelin bu ayki puantajından da silinir. Devam edilsin mi?"_s
             : u"Bu hesap kodunu %1 personel kullanıyor. Silerseniz bu personelin geçerli hesap kodu kalmaz, bu "
               "ayki puantajları da silinir. Devam edilsin mi?"_s;
    // Both callers ask before they begin the save, so a refusal leaves no transaction open.
    if (!Agrees(question.arg(employees))) Abort();
}

}  // namespace

// --- The form ---

void TUcHesKodTanForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // The values follow the order of the members of ItemPage, and the remembered values keep their
    // defaults. ActiveItemPage and PageOf hand out pointers and references into this vector, so it
    // is filled once, before the tables are prepared, and not resized later.
    pages_ = {
        {Earning, KazSayfa, Qu_Kazanc, Kazanc_ds, KazBilgi, KazHesapKodu, KazSiraNo, KazAdi, KazTablo},
        {Allowance, YarSayfa, Qu_Yardimlar, Yardimlar_ds, YarBilgi, YarHesapKodu, YarSiraNo, YarAdi, YarTablo},
        {Deduction, KesSayfa, Qu_Kesintiler, Kesintiler_ds, KesBilgi, KesHesapKodu, KesSiraNo, KesAdi, KesTablo},
        {Exemption, MuafSayfa, Qu_Muafiyet, Muafiyet_ds, MuafBilgi, MuafHesapKodu, MuafSiraNo, MuafAdi, MuafTablo}};
    FillChoices();
    const bool hasInsurance = TK5510M80::DoGetIsVersionOK();
    for (TControl* control : std::initializer_list<TControl*>{OzelSigMuafOran_L, OzelSigMuafOran, Tasarruf_L, Tasarruf})
        control->SetVisible(hasInsurance);

    PrepareCodesTable();
    for (ItemPage& page : pages_) PrepareItemsTable(page);
    // Only the codes are opened here. The items of a page are opened by OpenItems when the page is
    // shown.
    OpenWithTable(*Qu_Hesap, *HesapTablo, u"Select * from HESAP Where "_s + Month().Filter());
    Sayfalar->SetActivePage(HesapSayfa);
}

void TUcHesKodTanForm::PrepareCodesTable() {
    constexpr int descriptionWidth = 200;
    AddColumn(*HesapTablo, u"HESAPKODU"_s, HesapKodu_L->Caption());
    AddColumn(*HesapTablo, u"HESAPACIK"_s, HesapAcik_L->Caption(), descriptionWidth).ColMaxWidth = true;
    AddColumns(*HesapTablo, *HesapBilgi,
               {u"INDIRIM"_s, u"GELIR_VERGISI"_s, u"SSK"_s, u"INDIRIM_CINSI"_s, u"DAMGA"_s, u"YUVARLAMA"_s,
                u"COCUK_LIM"_s, u"OZELSIGMUAFORAN"_s, u"TASARRUF"_s});
    CompleteColumns(*HesapTablo, *Hesap_ds);
    HesapTablo->OnBeforeShowRecord = [this](bool& leads) {
        // A changed stored code is posted before the table moves to another record. MayLeaveRecord
        // then decides about what is still unsaved, such as a new row.
        StoreChanges(*Qu_Hesap);
        leads = MayLeaveRecord(*Qu_Hesap);
    };
}

void TUcHesKodTanForm::PrepareItemsTable(ItemPage& page) {
    constexpr int nameWidth = 170;
    TZelvarGrid& table = *page.table;
    AddColumn(table, u"SIRA_NO"_s, KazSiraNo_L->Caption()).SetAlignment(TControl::taRightJustify);
    // Taken between the two additions, so the count so far is the index of the next column. With
    // one fixed column, the number is column 1, the count is then 2, and the name goes into column
    // 2.
    const int nameColumn = table.ColCount();
    // This column is bound to the number too, since the row has no column for the name.
    // OnWriteData below replaces its text.
    AddColumn(table, u"SIRA_NO"_s, GetIdText(NameText), nameWidth).ColMaxWidth = true;
    AddColumns(table, *page.fields,
               {u"SSK"_s, u"SSK_GUN"_s, u"GV"_s, u"GV_MUAF"_s, u"DV"_s, u"NAKDI"_s, u"ISCI"_s, u"MEMUR"_s, u"CARPAN"_s,
                u"YARDIMAYI"_s});
    table.OnWriteData = [&table, nameColumn](int row) {
        // A number without a known name leaves the cell empty.
        table.SetCells(nameColumn, row, ItemKey::OfRow(*table.GridQuery()).Name().value_or(QString()));
    };
    CompleteColumns(table, *page.source);
    // Captures the query's pointer by value, so the handler doesn't depend on the reference to the
    // page.
    table.OnBeforeShowRecord = [query = page.query](bool& leads) {
        StoreChanges(*query);
        leads = MayLeaveRecord(*query);
    };
}

void TUcHesKodTanForm::FillChoices() {
    AddChoices({KazCarpan, YarCarpan, KesCarpan}, u"UBAGSMCOIRLKVETH",
               {1236, 416, 417, 418, 419, 420, 421, 422, 423, 424, 425, 426, 427, 428, 429, 1400});
    // The script choice has a fixed text instead of a numbered one, so it is added separately and
    // comes last. EditFormula and IsItemChanged look for its letter, X.
    for (TZelComboBox* box : {KazCarpan, YarCarpan, KesCarpan}) {
        box->Items()->Add(u"X - Script"_s);
        box->Values()->Add(u"X"_s);
    }
    AddChoices({KazSskGun, YarSskGun}, u"NITGH", {395, 431, 718, 1991, 432});
    AddChoices({KesKesintiTipi}, u"012", {221, 223, 225}, true);
    AddChoices({YarSarkanTipi}, u"BN", {1823, 1824}, true);
    AddChoices({IndirimCinsi}, u"AG", {160, 161});
}

void TUcHesKodTanForm::FormShow(TObject*) { HesapKodu->SetFocus(); }

void TUcHesKodTanForm::FormActivate(TObject*) {
    // Set at each activation, because other forms set their own number in the same session.
    // AddDefaultItems checks the right to insert under the number that is set here.
    PayrollSession().SetZelvar_Program(21);
    const ItemPage* page = ActiveItemPage();
    MirMainForm->SetDS(page ? page->source : Hesap_ds);
    // The state of the buttons also depends on which code is shown, so it is worked out again when
    // the codes' page becomes active with a stored code.
    if (!page && Qu_Hesap->State() == TDataSetState::Browse) DurumDegisti(this);
}

// Compares by the rules of the database, so that a spelling which the database takes for the same
// code also counts as the default code.
bool TUcHesKodTanForm::IsDefaultCode() const { return CompareAsDatabase(Code(), Text(Sirket(), u"DEFHESAP")) == 0; }

void TUcHesKodTanForm::DurumDegisti(TObject*) {
    // The main form may be working with a query of another form, whose buttons must not be changed
    // from here.
    if (!MirMainForm->GlobInQ() || MirMainForm->GlobInQ()->Owner() != this) return;
    // The usual state is set first, and then only the delete button is changed; Keep leaves the
    // others as they are. AddDefaultItems copies the items of the default code into each new code,
    // so that code can't be deleted with the button while it is shown here.
    MirMainForm->ZelButonSet();
    if (ActiveItemPage() || Qu_Hesap->State() != TDataSetState::Browse || !IsDefaultCode()) return;
    NavStates states;
    states.fill(Nav::Keep);
    states[NavDelete] = Nav::Off;
    MirMainForm->DBButonlari(states);
}

TUcHesKodTanForm::ItemPage* TUcHesKodTanForm::ActiveItemPage() {
    const auto found = std::ranges::find(pages_, Sayfalar->ActivePage(), &ItemPage::sheet);
    return found == pages_.end() ? nullptr : &*found;
}

TUcHesKodTanForm::ItemPage& TUcHesKodTanForm::PageOf(const TObject* part) {
    // Queries and sources aren't controls, so the cast gives null for them and they are compared
    // by address. The part must belong to one of the pages, because the result of the search is
    // used without a test.
    const auto* control = dynamic_cast<const TControl*>(part);
    return *std::ranges::find_if(pages_, [=](const ItemPage& page) {
        return control ? page.sheet->ContainsControl(control) : page.query == part || page.source == part;
    });
}

void TUcHesKodTanForm::GoToKey() {
    const ItemPage* page = ActiveItemPage();
    (page ? page->number : HesapKodu)->SetFocus();
}

// The hidden edit behind the last field of a page. When Tab gets here, the record is complete and is stored.
void TUcHesKodTanForm::GolgeEnter(TObject*) {
    const ItemPage* page = ActiveItemPage();
    // The focus moves before the post. If the post is refused, the clerk is then on a visible
    // field and not in the hidden edit.
    GoToKey();
    (page ? page->query : Qu_Hesap)->Post();
}

// --- Pages ---

void TUcHesKodTanForm::HesapSayfaExit(TObject*) {
    if (HesapKodu->Text().trimmed().isEmpty())
        HesapKodu->SetFocus();
    else
        StoreCode();
}

void TUcHesKodTanForm::SayfalarChanging(TObject*, bool& AllowChange) {
    // The codes' page can be left only with a code that is entered and stored, since the items on
    // the other pages belong to it. Changing from one item page to another isn't restricted here.
    if (!ActiveItemPage())
        AllowChange = Qu_Hesap->State() == TDataSetState::Browse && !HesapKodu->Text().trimmed().isEmpty();
}

void TUcHesKodTanForm::SayfalarChange(TObject*) {
    if (ItemPage* page = ActiveItemPage()) OpenItems(*page);
    // Connects the main form to the source of the page that is now active.
    FormActivate(this);
    GoToKey();
}

void TUcHesKodTanForm::TabloDblClick(TObject*) { GoToKey(); }

// --- Codes ---

QString TUcHesKodTanForm::Code() const { return Qu_Hesap->Active() ? Text(*Qu_Hesap, u"HESAPKODU") : QString(); }

void TUcHesKodTanForm::HesapDegisti(TObject*, TField* Field) {
    // Without a field, the whole record may have changed, as after a move. With a field, only a
    // change of the code itself concerns the edits, which are filled by hand on all pages.
    if (Field && !SameName(Field->FieldName, u"HESAPKODU")) return;
    HesapKodu->SetText(Code());
    for (const ItemPage& page : pages_) page.code->SetText(Code());
    if (!Field) DurumDegisti(this);
}

void TUcHesKodTanForm::HesapKoduExit(TObject* Sender) {
    ItemPage* page = ActiveItemPage();
    // Going to the table means that a record is picked there, so a half-typed code is neither
    // looked up nor begun as a new one.
    if (ActiveControl() == (page ? page->table : HesapTablo)) return;
    auto& edit = dynamic_cast<TZelEdit&>(*Sender);
    const QString code = edit.Text().trimmed();
    if (code.isEmpty()) {
        TFormStatusLine::ShowNote(*this, u"Önce bir hesap kodu giriniz ya da listeden seçiniz."_s);
        return edit.SetFocus();
    }
    // Passing through the field without changing the code must not search again or disturb the
    // current row.
    if (CompareAsDatabase(code, Code()) == 0) return;
    ChooseCode(code);
    // ChooseCode leaves the query in Browse for a stored code and in Insert for a new one; the
    // choice below depends on that.
    if (!page) return;
    // A new code must be described on its own page first.
    if (Qu_Hesap->State() == TDataSetState::Browse)
        OpenItems(*page);
    else
        Sayfalar->SetActivePage(HesapSayfa);
}

void TUcHesKodTanForm::HesapKoduRehClick(TObject*) { GoToPickedRecord(*HesapKodu, Pick(WageCodeLookup(Month()))); }

void TUcHesKodTanForm::ChooseCode(const QString& code) {
    StoreChanges(*Qu_Hesap);
    ConfirmLossOfNewRow(*Qu_Hesap, u"Select HESAPKODU from HESAP Where "_s + Month().FilterOf(code));
    // The values are in the order of the key, and the 0 is AYICI, which HesapBeforePost also
    // stores. Anything still to be stored or asked has been dealt with above, before the query
    // moves.
    if (Qu_Hesap->FindKey({CurrentCompany(), Month().year, Month().month, 0, code})) return;
    Qu_Hesap->Insert();
    Set(*Qu_Hesap, {{u"HESAPKODU", code}});
    SetMonth(*Qu_Hesap);
}

// Stores the code that was entered and stays on it, so that its items can be shown.
void TUcHesKodTanForm::StoreCode() {
    if (!IsEditing(*Qu_Hesap)) return;
    // Read before the post, after which the query may stand on another row.
    const QString code = Code();
    Qu_Hesap->Post();
    ChooseCode(code);
}

// Gives only the starting choices of a new code. Its key comes from ChooseCode and
// HesapBeforePost.
void TUcHesKodTanForm::HesapAfterInsert(TObject*) {
    Set(*Qu_Hesap, {{u"INDIRIM", u"E"_s},
                    {u"GELIR_VERGISI", u"E"_s},
                    {u"SSK", u"E"_s},
                    {u"DAMGA", u"E"_s},
                    {u"YUVARLAMA", u"H"_s},
                    {u"INDIRIM_CINSI", u"G"_s}});
}

void TUcHesKodTanForm::HesapBeforePost(TObject*) {
    if (Code().trimmed().isEmpty()) {
        HesapKodu->SetFocus();
        Abort();
    }
    // Taken now because the state no longer tells a new row from a changed one after the post,
    // when HesapAfterPost needs to know.
    postsNewCode_ = Qu_Hesap->State() == TDataSetState::Insert;
    if (postsNewCode_) {
        Set(*Qu_Hesap, {{u"ISYERI", CurrentCompany()}, {u"AYICI", u"0"_s}});
        SetMonth(*Qu_Hesap);
    }
    // Comes last, so that the refusal of an empty code above happens before a transaction has
    // begun.
    BeginSave(*Qu_Hesap);
}

void TUcHesKodTanForm::HesapAfterPost(TObject*) {
    CompleteSave(*Qu_Hesap, [this] {
        // Only a new code receives the items of the default code. A changed one keeps the items
        // that it has.
        if (postsNewCode_) AddDefaultItems(Sirket(), Code());
    });
}

void TUcHesKodTanForm::HesapBeforeDelete(TObject*) {
    // Kept in the form because the row is gone when HesapAfterDelete needs its code.
    silinecek_hesap_kodu = Code();
    ConfirmLossOfLines(silinecek_hesap_kodu, nullptr);
    BeginSave(*Qu_Hesap, [this] { DeleteServiceYearSteps(Month().FilterOf(silinecek_hesap_kodu)); });
}

void TUcHesKodTanForm::HesapAfterDelete(TObject*) {
    CompleteSave(*Qu_Hesap, [this] {
        TXQuery(nullptr).Execute(Sql(u"delete from kidhesap where %1 and hesapkodu = %2", Raw(BuildWorkplaceFilter()),
                                     silinecek_hesap_kodu));
    });
    // Item pages that still show the deleted code are closed, so that nothing can be entered under
    // it. A page that is open at another code stays open.
    for (const ItemPage& page : pages_)
        if (page.query->Active() && CompareAsDatabase(Text(*page.query, u"HESAPKODU"), silinecek_hesap_kodu) == 0)
            page.query->Close();
}

// --- Items ---

void TUcHesKodTanForm::OpenItems(ItemPage& page) {
    const QString select =
        Sql(u"Select * from HESAPDET Where %1 And TIP = %2", Raw(Month().FilterOf(Code())), page.type);
    // Unsaved input is kept while the clerk looks at another page and comes back.
    if (::HasUnsavedInput(*page.query)) {
        // The select contains the month, the code and the kind, so an equal text means that the
        // input belongs to the very items that are to be shown. It is trimmed because the text of
        // a string list may end with a line break.
        if (page.query->SQL()->Text().trimmed() == select) return;
        // The clerk wants to keep the input, so the form goes back to the code that it was entered
        // for.
        if (!ConfirmDiscardingInput()) return ChooseCode(Text(*page.query, u"HESAPKODU"));
    }
    OpenWithTable(*page.query, *page.table, select);
}

void TUcHesKodTanForm::KalemDegisti(TObject* Sender, TField* Field) {
    ItemPage& page = PageOf(Sender);
    const TDataSet& item = *page.query;
    // Done for a change of any field, since the number of months can be entered only while a day
    // rule is chosen.
    if (page.type == Earning) GunHesChange(KazGunHes);
    if (Field && !SameName(Field->FieldName, u"SIRA_NO")) return;
    const int number = Count(item, u"SIRA_NO");
    page.number->SetText(number == 0 ? QString() : QString::number(number));
    page.name->SetText(number == 0 ? QString() : ItemKey{page.type, number}.Name().value_or(QString()));
    // The values are remembered only when the whole record changes. If each changed field renewed
    // them, IsItemChanged would compare the new values with themselves and the payroll lines would
    // not be updated.
    if (Field) return;
    page.Eski_carpanlar = Text(item, u"CARPAN");
    page.Eski_MemurCdeg = Amount(item, u"MEMUR");
    // For an exemption this member holds GV_MUAF, and IsItemChanged compares it with the same
    // column.
    page.Eski_IsciCDeg = Amount(item, page.type == Exemption ? u"GV_MUAF" : u"ISCI");
    page.Eski_NeteYazilsin = Count(item, u"IYEDEK2");
    page.Eski_TutarScript = Text(item, u"TUTARSCRIPT");
    page.wasDue = IsDueThisMonth(item);
}

void TUcHesKodTanForm::SiraNoExit(TObject* Sender) {
    ItemPage& page = PageOf(Sender);
    const TWinControl* next = ActiveControl();
    // The clerk is leaving the page or choosing a record or code elsewhere, so the number isn't
    // checked and no item is begun.
    if (next == Sayfalar || next == page.table || next == page.code) return;
    const int number = page.number->AsInteger();
    if (number == 0) return page.number->SetFocus();
    if (!ItemKey{page.type, number}.Name())
        RaiseWarning(u"%1 sıra numarasında bir kalem yok. Önce 2 numaralı programda tanımlayınız."_s.arg(number));
    // The same number stays on the current row, whose input must not be disturbed.
    if (number != Count(*page.query, u"SIRA_NO")) ChooseItem(page, number);
}

void TUcHesKodTanForm::SiraNoRehClick(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    GoToPickedRecord(*page.number, Pick(ItemLookup(page.type)));
}

void TUcHesKodTanForm::ChooseItem(ItemPage& page, int number) {
    TXQuery& items = *page.query;
    StoreChanges(items);
    // The condition is appended to the select of OpenItems, which therefore has to end within its
    // Where clause.
    ConfirmLossOfNewRow(items, Sql(u"%1 And SIRA_NO = %2", Raw(items.SQL()->Text()), number));
    if (items.FindKey({CurrentCompany(), Month().year, Month().month, 0, Code(), page.type, number})) return;
    items.Insert();
    Set(items, {{u"SIRA_NO", QString::number(number)}});
    // Comes after Insert and so replaces the H that KalemAfterInsert gives every kind.
    if (IsPay(page.type)) Set(items, {{u"SSK_GUN", u"N"_s}});
}

// Writes the whole key except SIRA_NO, which is the clerk's choice. The row must be open for
// changes.
void TUcHesKodTanForm::SetItemKey(const ItemPage& page) const {
    Set(*page.query, {{u"ISYERI", CurrentCompany()},
                      {u"HESAPKODU", Code()},
                      {u"AYICI", u"0"_s},
                      {u"TIP", QString::number(page.type)}});
    SetMonth(*page.query);
}

void TUcHesKodTanForm::KalemAfterInsert(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    const TDataSet& item = *page.query;
    if (page.type == Earning) Set(item, {{u"UZAKTAN_CALISMA", u"H"_s}});
    if (IsPay(page.type)) Set(item, {{u"CYEDEK3", u"H"_s}});
    if (page.type == Allowance) Set(item, {{u"CYEDEK5", u"B"_s}});
    SetItemKey(page);
    Set(item, {{u"SSK", u"E"_s},
               {u"SSK_GUN", u"H"_s},
               {u"GV", u"E"_s},
               {u"DV", u"E"_s},
               {u"TAS", u"E"_s},
               {u"NAKDI", u"E"_s},
               {u"CARPAN", u"B"_s}});
}

// Opens the editor at once: a moment later the query may be on another item.
template <class Editor>
void TUcHesKodTanForm::EditFormula(const ItemPage& page, QStringView kindColumn) {
    // X stands for a script in both columns that are passed here; with another letter there is no
    // formula to edit. The query may be closed when the focus leaves the field, so that is tested
    // first.
    if (page.query->Active() && Text(*page.query, kindColumn) == u"X")
        TPFrmChildScriptTanimlama::AlterCreate<Editor>(this, PayrollModule, -1, *page.query)->ShowModal();
}

void TUcHesKodTanForm::CarpanExit(TObject* Sender) {
    EditFormula<TPFrmChildTutarScriptTanimlama>(PageOf(Sender), u"CARPAN");
}

void TUcHesKodTanForm::GunHesExit(TObject* Sender) {
    EditFormula<TPFrmChildDegerScriptTanimlama>(PageOf(Sender), u"GUNHES");
}

void TUcHesKodTanForm::SskGunExit(TObject* Sender) {
    const TDataSet& item = *PageOf(Sender).query;
    // CYEDEK3 is derived from SSK_GUN: N gives E, and the other letters give H. It is written only
    // while the item is being edited, so that merely passing through the field doesn't write to a
    // stored item.
    if (IsEditing(item)) Set(item, {{u"CYEDEK3", Text(item, u"SSK_GUN") == u"N" ? u"E"_s : u"H"_s}});
}

void TUcHesKodTanForm::GunHesChange(TObject*) {
    const bool dependsOnDays = KazGunHes->ItemIndex() > 0;  // the first choice means none
    KazGunHesKacAy->SetEnabled(dependsOnDays);
    KazGunHesKacAy_L->SetEnabled(dependsOnDays);
}

void TUcHesKodTanForm::KalemBeforePost(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    // Leaves the current field first: what its exit does, such as opening the formula editor, must concern this item
    // and come before the transaction.
    if (ActiveItemPage() == &page) page.number->SetFocus();
    // A missing number is refused here, before the save begins.
    if (Count(*page.query, u"SIRA_NO") == 0) Refuse(*page.number, EmptyFieldText);
    postsNewItem_ = page.query->State() == TDataSetState::Insert;
    // The key of a new item is written again from the current code and month, while its number
    // stays as entered.
    if (postsNewItem_) SetItemKey(page);
    BeginSave(*page.query);
}

void TUcHesKodTanForm::KalemAfterPost(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    // Carries the cause from the first callback to the second, which isn't given the exception.
    // The error is thrown on so that the save fails; other errors leave the flag unset and cause
    // no refusal here.
    bool isLineRefused = false;
    const auto reflect = [&] {
        try {
            Qu_BeforePost(page);
        } catch (const ELineNotStored&) {
            isLineRefused = true;
            throw;
        }
    };
    CompleteSave(*page.query, reflect, [&] {
        if (isLineRefused) Refuse(*HesapKodu, NotCompletedText);
    });
}

bool TUcHesKodTanForm::IsItemChanged(const ItemPage& page) const {
    const TDataSet& item = *page.query;
    // The lines of an exemption depend on its amount alone, and a change counts only while
    // HESAPLANACAK is 1.
    if (page.type == Exemption)
        return Amount(item, u"GV_MUAF") != page.Eski_IsciCDeg && Count(Sirket(), u"HESAPLANACAK") == 1;
    // A changed YARDIMAYI matters only if it changes whether the item is due. In month 5, going
    // from 0 to 3 ends it and returns true here, while going from 0 to 5 changes nothing.
    if (IsDueThisMonth(item) != page.wasDue) return true;
    // A changed formula counts like a changed multiplier.
    if (Text(item, u"CARPAN") == u"X" && Text(item, u"TUTARSCRIPT") != page.Eski_TutarScript) return true;
    return Text(item, u"CARPAN") != page.Eski_carpanlar || Amount(item, u"MEMUR") != page.Eski_MemurCdeg ||
           Count(item, u"IYEDEK2") != page.Eski_NeteYazilsin || Amount(item, u"ISCI") != page.Eski_IsciCDeg;
}

// Updates the employees' payroll lines by the stored item, in the same transaction.
void TUcHesKodTanForm::Qu_BeforePost(const ItemPage& page) {
    // A new item is always applied, even though nothing differs from remembered values.
    // KalemAfterPost calls this when the row is already stored.
    if (!postsNewItem_ && !IsItemChanged(page)) return;
    // Clears the progress text on every way out, including an exception from a line that can't be
    // stored.
    const auto cleared = qScopeGuard([] { MirMainForm->YazStatusBar({}); });
    // The multiplier from before the change is passed along because values already typed have to
    // be converted from the old unit.
    ApplyItemToLines(*page.query, *Qu_Hesap, Sirket(), page.Eski_carpanlar,
                     [](const QString& SicilNo) { MirMainForm->YazStatusBar(u"YANSITILIYOR ... "_s + SicilNo); });
}

void TUcHesKodTanForm::KalemBeforeDelete(TObject* Sender) {
    TXQuery& item = *PageOf(Sender).query;
    ConfirmLossOfLines(Code(), &item);
    // The steps are deleted while the item's row still exists, since their condition is read from
    // it.
    BeginSave(item, [&] {
        DeleteServiceYearSteps(Sql(u"%1 and %2", Raw(Month().FilterOf(Code())), ItemKey::OfRow(item).Condition()));
    });
}

void TUcHesKodTanForm::KalemAfterDelete(TObject* Sender) { CompleteSave(*PageOf(Sender).query); }

#include "moc_uc_hes_kod_tan_form.cpp"
