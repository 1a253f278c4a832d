/*
 * Edits the wage codes of the current month and, on four further pages, the earnings, allowances,
 * deductions and exemptions of the chosen code. Qu_Hesap holds the code, and each item page has
 * its own query, which OpenItems() ties to that code. A code or number is chosen when its field is
 * left: an existing record is looked up, an unknown one is inserted. Posts and deletes open a
 * transaction in the Before event and end it in the After event, together with the statements that
 * depend on them. A stored item that is new or changed in amount is also carried into the payroll
 * lines of the employees.
 */
#include "module/wage_codes/uc_hes_kod_tan_form.h"

#include <optional>

#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/xquery.h"
#include "framework/controls/entry_control.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/k5510m80.h"
#include "module/engine/parameter_row.h"
#include "module/engine/payroll_session.h"
#include "module/engine/payroll_settings.h"
#include "module/shell/mir_main_form.h"
#include "module/wage_codes/script_tanimlama.h"
#include "module/wage_codes/wage_code_items.h"
#include "module/wage_codes/wage_codes.h"
#include "platform/components/type_info.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"

#include "module/wage_codes/uc_hes_kod_tan_form.form.inc"

namespace {

const ProgramForm<TUcHesKodTanForm> registration;

enum ItemType { Earning = 1, Allowance = 2, Deduction = 3, Exemption = 4 };

TXQuery& Sirket() { return *MirMainForm->xqPerGenel; }
// Built anew at each call, so it follows the settings row.
WageCodeMonth Month() { return WageCodeMonth(Sirket()); }

bool IsEditing(const TDataSet& query) {
    return query.State() == TDataSetState::Edit || query.State() == TDataSetState::Insert;
}

// The row must already be in edit or insert state.
void Set(const TDataSet& row, const std::vector<std::pair<QStringView, QString>>& values) {
    for (const auto& [column, value] : values) row.FieldByName(column)->SetAsString(value);
}

void SetMonth(const TDataSet& row) {
    Set(row, {{u"AY", QString::number(Month().month)}, {u"YIL", QString::number(Month().year)}});
}

// Each choice is a text by number; the field keeps the letter.
void Offer(std::initializer_list<TZelComboBox*> boxes, QStringView letters, std::initializer_list<int> texts,
           bool withLetter = false) {
    QStringList items;
    QStringList values;
    for (const int text : texts) {
        // The text at position n belongs to the letter at position n, so letters needs at least as
        // many characters as there are texts. For "BN" with 1823 and 1824, B goes with 1823, shown
        // as "B-" and the text when withLetter is set.
        values.append(letters[items.size()]);
        items.append((withLetter ? values.last() + u'-' : QString()) + GetIdText(text));
    }
    for (TZelComboBox* box : boxes) {
        box->Items()->Append(items);
        box->Values()->Append(values);
    }
}

QString NameColumn() { return Session().Zelvar_Dil() == 0 ? u"KYKM_ADI"_s : u"KYKM_ADI2"_s; }

// Nothing when the catalogue has no such item.
std::optional<QString> FindItemName(int type, int number) {
    TXQuery query(nullptr);
    if (!query.RecSQL(
            u"Select %1 from KYKM_AD where TIP = %2 and SIRA_NO = %3"_s.arg(NameColumn()).arg(type).arg(number)))
        return std::nullopt;
    return query.Field(0)->AsString();
}

struct TableColumn {
    QString field;
    QString title;
};

void ShowRows(TStringGrid& table, const QString& select, const std::vector<TableColumn>& columns) {
    TXQuery query(nullptr);
    query.RecSQL(TXQuery::SQLWithNoLock(select));
    table.SetColCount(int(columns.size()));
    // One blank row stays under the titles when nothing is found. It is cleared because it may
    // hold a row of the previous content. With three records the grid ends at four rows.
    table.SetRowCount(2);
    table.ClearRow(1);
    for (size_t i = 0; i < columns.size(); ++i) table.SetCells(int(i), 0, columns[i].title);
    for (int row = 1; !query.Eof(); query.Next(), ++row) {
        table.SetRowCount(row + 1);
        for (size_t i = 0; i < columns.size(); ++i)
            table.SetCells(int(i), row, query.FieldByName(columns[i].field)->AsString());
    }
    // Each column becomes as wide as its longest text, title included, plus the margins.
    for (int column = 0; column < table.ColCount(); ++column) {
        int width = 0;
        for (int row = 0; row < table.RowCount(); ++row)
            width = std::max(width, table.ParentForm()->TextWidth(table.Cells(column, row)));
        constexpr int margins = 16;
        table.SetColWidths(column, width + margins);
    }
}

// The statements that belong to a post or delete of the query stand or fall with it.
void BeginWith(TXQuery& query) { query.ZelTransac = BeginConnTransaction(query.DataBase()); }

template <class Work>
void CompleteWith(TXQuery& query, Work work) {
    // The flag is cleared at once, so a transaction is ended only once. When none was begun, the
    // work is not done either.
    if (!std::exchange(query.ZelTransac, false)) return;
    try {
        work();
        CommitConnTransaction(query.DataBase());
    } catch (...) {
        // This takes back the post or delete as well. The exception goes on to the caller, who
        // tells the user.
        RollbackConnTransaction(query.DataBase());
        throw;
    }
}

}  // namespace

// --- The form ---

void TUcHesKodTanForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // Ties each item type to the controls of its page; the handlers find their page in this table.
    // It must be filled before Qu_Hesap is opened, because HesapDegisti copies the code into each
    // of these pages.
    pages_ = {
        {Earning, KazSayfa, Qu_Kazanc, Kazanc_ds, KazBilgi, KazHesapKodu, KazSiraNo, KazAdi, KazTablo},
        {Allowance, YarSayfa, Qu_Yardimlar, Yardimlar_ds, YarBilgi, YarHesapKodu, YarSiraNo, YarAdi, YarTablo},
        {Deduction, KesSayfa, Qu_Kesintiler, Kesintiler_ds, KesBilgi, KesHesapKodu, KesSiraNo, KesAdi, KesTablo},
        {Exemption, MuafSayfa, Qu_Muafiyet, Muafiyet_ds, MuafBilgi, MuafHesapKodu, MuafSiraNo, MuafAdi, MuafTablo}};
    FillChoices();
    const bool hasInsurance = TK5510M80::DoGetIsVersionOK();
    // These two fields and their labels appear only when the version check succeeds.
    for (TControl* control : std::initializer_list<TControl*>{OzelSigMuafOran_L, OzelSigMuafOran, Tasarruf_L, Tasarruf})
        control->SetVisible(hasInsurance);

    Qu_Hesap->SQL()->SetText(u"Select * from HESAP Where "_s + Month().Filter());
    Qu_Hesap->Open();
    ShowCodes();
    Sayfalar->SetActivePage(HesapSayfa);
}

void TUcHesKodTanForm::FillChoices() {
    Offer({KazCarpan, YarCarpan, KesCarpan}, u"UBAGSMCOIRLKVETH",
          {1236, 416, 417, 418, 419, 420, 421, 422, 423, 424, 425, 426, 427, 428, 429, 1400});
    // The script choice has a fixed text instead of a numbered one, so it is added separately,
    // behind the others. Its X is what EditFormula looks for.
    for (TZelComboBox* box : {KazCarpan, YarCarpan, KesCarpan}) {
        box->Items()->Add(u"X - Script"_s);
        box->Values()->Add(u"X"_s);
    }
    Offer({KazSskGun, YarSskGun}, u"NITGH", {395, 431, 718, 1991, 432});
    Offer({KesKesintiTipi}, u"012", {221, 223, 225}, true);
    Offer({YarSarkanTipi}, u"BN", {1823, 1824}, true);
    Offer({IndirimCinsi}, u"AG", {160, 161});
}

void TUcHesKodTanForm::FormShow(TObject*) { HesapKodu->SetFocus(); }

void TUcHesKodTanForm::FormActivate(TObject*) {
    PayrollSession().SetZelvar_Program(21);
    const ItemPage* page = ActiveItemPage();
    // The main form works on the source of the visible page, so this is repeated after each change
    // of page.
    MirMainForm->SetDS(page ? page->source : Hesap_ds);
}

void TUcHesKodTanForm::DurumDegisti(TObject*) {
    // The main form may be working on a query of another window, whose buttons are not to be
    // touched.
    if (!MirMainForm->GlobInQ() || MirMainForm->GlobInQ()->Owner() != this) return;
    MirMainForm->ZelButonSet();
    const bool isDefault = CompareAsDatabase(Code(), Text(Sirket(), u"DEFHESAP")) == 0;
    if (ActiveItemPage() || Qu_Hesap->State() != TDataSetState::Browse || !isDefault) return;
    NavStates states;
    // The default code cannot be deleted, as new codes take their items from it. ZelButonSet has
    // set the buttons just before; Keep leaves them so, and only Delete is switched off.
    states.fill(Nav::Keep);
    states[NavDelete] = Nav::Off;
    MirMainForm->DBButonlari(states);
}

// Null means that the page of the codes itself is showing.
TUcHesKodTanForm::ItemPage* TUcHesKodTanForm::ActiveItemPage() {
    const auto found = std::ranges::find(pages_, Sayfalar->ActivePage(), &ItemPage::sheet);
    return found == pages_.end() ? nullptr : &*found;
}

// Events come from queries as well as from data sources, so either is accepted. It must belong to
// one of the item pages.
TUcHesKodTanForm::ItemPage& TUcHesKodTanForm::PageOf(const TObject* queryOrSource) {
    return *std::ranges::find_if(
        pages_, [=](const ItemPage& page) { return page.query == queryOrSource || page.source == queryOrSource; });
}

void TUcHesKodTanForm::GoToKey() {
    const ItemPage* page = ActiveItemPage();
    (page ? page->number : HesapKodu)->SetFocus();
}

// Behind the last field of a page: whoever gets here has filled in the record.
void TUcHesKodTanForm::GolgeEnter(TObject*) {
    const ItemPage* page = ActiveItemPage();
    // The focus moves before the post, so that the handlers of the post can still send it
    // elsewhere.
    GoToKey();
    (page ? page->query : Qu_Hesap)->Post();
}

// --- Pages ---

void TUcHesKodTanForm::HesapSayfaExit(TObject*) {
    // A page without a code holds the focus. Otherwise the code is stored here, since
    // SayfalarChanging lets the user go on only when nothing is left unposted.
    if (HesapKodu->Text().trimmed().isEmpty())
        HesapKodu->SetFocus();
    else
        StoreCode();
}

void TUcHesKodTanForm::SayfalarChanging(TObject*, bool& AllowChange) {
    // Items need a stored code to belong to. Between item pages, and back to the codes, the change
    // is free, and an unfinished item stays in its query.
    if (!ActiveItemPage())
        AllowChange = Qu_Hesap->State() == TDataSetState::Browse && !HesapKodu->Text().trimmed().isEmpty();
}

void TUcHesKodTanForm::SayfalarChange(TObject*) {
    if (ItemPage* page = ActiveItemPage())
        OpenItems(*page);
    else
        ShowCodes();
    FormActivate(this);
    GoToKey();
}

// Takes a column's title from the form itself: it looks for the control bound to the column and
// uses the caption of its label, or its own when it has none. The & of the shortcut key is
// removed. The result is empty when no control shows the column.
QString TUcHesKodTanForm::TitleOf(const TPanel& fields, const QString& column) const {
    for (TControl* control : fields.Controls()) {
        const TFieldDataLink* link = DataLinkOf(control);
        if (!link || !SameName(link->FieldName(), column)) continue;
        TControl* label = FindLabelOf(*control);
        return PropertyValue(label ? label : control, u"Caption").ToText().remove(u'&');
    }
    return {};
}

void TUcHesKodTanForm::ShowCodes() {
    std::vector<TableColumn> columns = {{u"HESAPKODU"_s, HesapKodu_L->Caption()}};
    for (const QString& field : {u"HESAPACIK"_s, u"INDIRIM"_s, u"GELIR_VERGISI"_s, u"SSK"_s, u"INDIRIM_CINSI"_s,
                                 u"DAMGA"_s, u"YUVARLAMA"_s, u"COCUK_LIM"_s, u"OZELSIGMUAFORAN"_s, u"TASARRUF"_s})
        columns.push_back({field, TitleOf(*HesapBilgi, field)});
    // The grid is filled by a query of its own, so the position of Qu_Hesap does not change.
    ShowRows(*HesapTablo, u"Select * from HESAP Where "_s + Month().Filter() + u" Order By HESAPKODU"_s, columns);
}

void TUcHesKodTanForm::ShowItems(const ItemPage& page) {
    std::vector<TableColumn> columns = {{u"SIRA_NO"_s, KazSiraNo_L->Caption()}, {u"ADI"_s, GetIdText(164)}};
    // One list serves all four pages; a column that the page has no field for gets no title and is
    // left out.
    for (const QString& field : {u"SSK"_s, u"SSK_GUN"_s, u"GV"_s, u"GV_MUAF"_s, u"DV"_s, u"NAKDI"_s, u"ISCI"_s,
                                 u"MEMUR"_s, u"CARPAN"_s, u"YARDIMAYI"_s})
        if (const QString title = TitleOf(*page.fields, field); !title.isEmpty()) columns.push_back({field, title});
    ShowRows(*page.table,
             u"Select HESAPDET.*, (Select %1 From KYKM_AD Where KYKM_AD.TIP = HESAPDET.TIP and KYKM_AD.SIRA_NO = "
             "HESAPDET.SIRA_NO) ADI From HESAPDET Where %2 and TIP = %3 Order By SIRA_NO"_s
                 .arg(NameColumn(), Month().FilterOf(Code()))
                 .arg(page.type),
             columns);
}

void TUcHesKodTanForm::TabloDblClick(TObject* Sender) {
    const auto& table = dynamic_cast<const TStringGrid&>(*Sender);
    // Column 0 holds the key in both kinds of table, the code or the item number. On the blank row
    // it is empty and nothing is chosen.
    const QString key = table.Cells(0, table.Row());
    if (ItemPage* page = ActiveItemPage(); !key.isEmpty()) page ? ChooseItem(*page, key.toInt()) : ChooseCode(key);
    GoToKey();
}

// --- Codes ---

QString TUcHesKodTanForm::Code() const { return Qu_Hesap->Active() ? Text(*Qu_Hesap, u"HESAPKODU") : QString(); }

void TUcHesKodTanForm::HesapDegisti(TObject*, TField* Field) {
    // Without a field the whole record has changed. With one, only a new code matters here.
    if (Field && !SameName(Field->FieldName, u"HESAPKODU")) return;
    HesapKodu->SetText(Code());
    for (const ItemPage& page : pages_) page.code->SetText(Code());
    if (!Field) DurumDegisti(this);
}

void TUcHesKodTanForm::HesapKoduExit(TObject* Sender) {
    ItemPage* page = ActiveItemPage();
    // On the way to the table the text is not taken as an entry, because a double-click there
    // makes the choice.
    if (ActiveControl() == (page ? page->table : HesapTablo)) return;
    auto& edit = dynamic_cast<TZelEdit&>(*Sender);
    const QString code = edit.Text().trimmed();
    if (code.isEmpty()) return edit.SetFocus();
    // Going on would post a pending edit although the user merely passed through the field.
    if (CompareAsDatabase(code, Code()) == 0) return;
    ChooseCode(code);
    if (!page) return;
    // A new code is described first.
    if (Qu_Hesap->State() == TDataSetState::Browse)
        OpenItems(*page);
    else
        Sayfalar->SetActivePage(HesapSayfa);
}

void TUcHesKodTanForm::HesapKoduRehClick(TObject*) {
    // The picked code is only put into the field. It is chosen when the field is left, just like a
    // typed one.
    if (const QString code = PickWageCode(Month()); !code.isEmpty()) HesapKodu->SetText(code);
    HesapKodu->SetFocus();
}

void TUcHesKodTanForm::ChooseCode(const QString& code) {
    // A changed record is stored before the query moves away from it.
    if (Qu_Hesap->State() == TDataSetState::Edit) Qu_Hesap->Post();
    // The key is company, year, month, AYICI 0 and code. HesapBeforePost writes the same 0, so
    // codes entered here are found again.
    if (Qu_Hesap->FindKey({CurrentCompany(), Month().year, Month().month, 0, code})) return;
    Qu_Hesap->Insert();
    Set(*Qu_Hesap, {{u"HESAPKODU", code}});
    SetMonth(*Qu_Hesap);
}

// Stores what was entered and stays on it, so that its items can be shown.
void TUcHesKodTanForm::StoreCode() {
    if (!IsEditing(*Qu_Hesap)) return;
    // The code is noted first because the query may stand elsewhere after the post; ChooseCode
    // then returns to the record.
    const QString code = Code();
    Qu_Hesap->Post();
    ChooseCode(code);
}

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
    // Workplace and month are fixed when a new record is stored; an existing one keeps its own.
    if (Qu_Hesap->State() == TDataSetState::Insert) {
        Set(*Qu_Hesap, {{u"ISYERI", CurrentCompany()}, {u"AYICI", u"0"_s}});
        SetMonth(*Qu_Hesap);
    }
    // This comes after the check, so that a refused post leaves no transaction open.
    BeginWith(*Qu_Hesap);
}

void TUcHesKodTanForm::HesapAfterPost(TObject*) {
    try {
        // Code and items are stored together or not at all. This also runs for a code that was
        // only edited, so default items it lacks are added again.
        CompleteWith(*Qu_Hesap, [this] { AddDefaultItems(Sirket(), Code()); });
    } catch (const Exception& error) {
        ShowMessageBox(error.Message(), ErrorMessage);  // the query reads again what is there now
    }
    ShowCodes();
}

void TUcHesKodTanForm::HesapBeforeDelete(TObject*) {
    // After the delete the query no longer stands on this record, and HesapAfterDelete still needs
    // its code.
    silinecek_hesap_kodu = Code();
    BeginWith(*Qu_Hesap);
}

void TUcHesKodTanForm::HesapAfterDelete(TObject*) {
    try {
        CompleteWith(*Qu_Hesap, [this] {
            // Removes the severance rows of the code in this workplace, whatever the month. If
            // that fails, the code is kept too.
            TXQuery(nullptr).Execute(u"delete from kidhesap where "_s + BuildWorkplaceFilter() +
                                     u" and hesapkodu = "_s + QuotedSQLStr(silinecek_hesap_kodu));
        });
    } catch (const Exception& error) {
        ShowMessageBox(error.Message(), ErrorMessage);
    }
    ShowCodes();
}

// --- Items ---

void TUcHesKodTanForm::OpenItems(ItemPage& page) {
    const QString select =
        u"Select * from HESAPDET Where "_s + Month().FilterOf(Code()) + u" And TIP = %1"_s.arg(page.type);
    // What was entered before another page was looked at is still there.
    if (!IsEditing(*page.query) || page.query->SQL()->Text().trimmed() != select) {
        // A page that is only being looked at is read afresh, and so is one whose unfinished entry
        // belongs to another code.
        page.query->Close();
        page.query->SQL()->SetText(select);
        page.query->Open();
    }
    ShowItems(page);
}

void TUcHesKodTanForm::KalemDegisti(TObject* Sender, TField* Field) {
    ItemPage& page = PageOf(Sender);
    const TDataSet& item = *page.query;
    // Done before the check of the field, because a change of KazGunHes must take effect at once.
    if (page.type == Earning) GunHesChange(KazGunHes);
    if (Field && !SameName(Field->FieldName, u"SIRA_NO")) return;
    const int number = Count(item, u"SIRA_NO");
    // Number 0 stands for no item and is shown as an empty field.
    page.number->SetText(number == 0 ? QString() : QString::number(number));
    page.name->SetText(number == 0 ? QString() : FindItemName(page.type, number).value_or(QString()));
    if (Field) return;
    // The values as they were when the record was reached. IsItemChanged compares them after the
    // post. On the exemption page GV_MUAF takes the place of ISCI.
    page.Eski_carpanlar = Text(item, u"CARPAN");
    page.Eski_MemurCdeg = Amount(item, u"MEMUR");
    page.Eski_IsciCDeg = Amount(item, page.type == Exemption ? u"GV_MUAF" : u"ISCI");
    page.Eski_NeteYazilsin = Count(item, u"IYEDEK2");
}

void TUcHesKodTanForm::SiraNoExit(TObject*) {
    ItemPage& page = *ActiveItemPage();
    const TWinControl* next = ActiveControl();
    // The number is not checked when the user leaves for the tabs, the table or the code;
    // otherwise a wrong number would hold them on the field.
    if (next == Sayfalar || next == page.table || next == page.code) return;
    const int number = page.number->AsInteger();
    if (number == 0 || !FindItemName(page.type, number)) return page.number->SetFocus();
    // For the same number there is nothing to look up, and an edit in progress stays open.
    if (number != Count(*page.query, u"SIRA_NO")) ChooseItem(page, number);
}

void TUcHesKodTanForm::SiraNoRehClick(TObject*) {
    const ItemPage& page = *ActiveItemPage();
    // An old value would otherwise be taken as the choice when the lookup is closed without one.
    ThreadLastValue.clear();
    ShowLookup({.key = u"KYKM_AD"_s,
                .table = u"KYKM_AD"_s,
                .columns = {{u"SIRA_NO"_s, GetIdText(172)}, {NameColumn(), GetIdText(389)}},
                .title = GetIdText(390),
                .restriction = u"TIP = %1"_s.arg(page.type)});
    if (!ThreadLastValue.isEmpty()) page.number->SetText(ThreadLastValue);
    page.number->SetFocus();
}

void TUcHesKodTanForm::ChooseItem(ItemPage& page, int number) {
    TXQuery& items = *page.query;
    if (items.State() == TDataSetState::Edit) items.Post();
    if (items.FindKey({CurrentCompany(), Month().year, Month().month, 0, Code(), page.type, number})) return;
    items.Insert();
    Set(items, {{u"SIRA_NO", QString::number(number)}});
    // KalemAfterInsert has already set SSK_GUN to H. Earnings and allowances chosen by number
    // start with N instead, so this has to follow the insert.
    if (page.type == Earning || page.type == Allowance) Set(items, {{u"SSK_GUN", u"N"_s}});
}

void TUcHesKodTanForm::KalemAfterInsert(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    const TDataSet& item = *page.query;
    if (page.type == Earning) Set(item, {{u"UZAKTAN_CALISMA", u"H"_s}});
    if (page.type == Earning || page.type == Allowance) Set(item, {{u"CYEDEK3", u"H"_s}});
    if (page.type == Allowance) Set(item, {{u"CYEDEK5", u"B"_s}});
    // Company, code, AYICI and type complete the key that ChooseItem searches by. The number is
    // set by ChooseItem itself.
    Set(item, {{u"ISYERI", CurrentCompany()},
               {u"HESAPKODU", Code()},
               {u"AYICI", u"0"_s},
               {u"TIP", QString::number(page.type)},
               {u"SSK", u"E"_s},
               {u"SSK_GUN", u"H"_s},
               {u"GV", u"E"_s},
               {u"DV", u"E"_s},
               {u"TAS", u"E"_s},
               {u"NAKDI", u"E"_s},
               {u"CARPAN", u"B"_s}});
    SetMonth(item);
}

// When the focus has arrived at the next field.
template <class Editor>
void TUcHesKodTanForm::EditFormula(QStringView column) {
    TXQuery* item = ActiveItemPage()->query;
    // X is the script choice; with any other letter there is no formula to edit.
    if (Text(*item, column) != u"X") return;
    // The item is passed as a copied pointer because the call runs after this method has returned.
    CallLater([this, item](TObject*) {
        TPFrmChildScriptTanimlama::AlterCreate<Editor>(this, PayrollModule, -1, *item)->ShowModal();
    });
}

// The amount formula belongs to CARPAN, the value formula to GUNHES; the editor class decides
// which one is opened.
void TUcHesKodTanForm::CarpanExit(TObject*) { EditFormula<TPFrmChildTutarScriptTanimlama>(u"CARPAN"); }
void TUcHesKodTanForm::GunHesExit(TObject*) { EditFormula<TPFrmChildDegerScriptTanimlama>(u"GUNHES"); }

void TUcHesKodTanForm::SskGunExit(TObject*) {
    const TDataSet& item = *ActiveItemPage()->query;
    // CYEDEK3 follows SSK_GUN: E for N and H for all else. Merely passing through the field must
    // not write to a row that is not being edited.
    if (IsEditing(item)) Set(item, {{u"CYEDEK3", Text(item, u"SSK_GUN") == u"N" ? u"E"_s : u"H"_s}});
}

void TUcHesKodTanForm::GunHesChange(TObject*) {
    KazGunHesKacAy->SetEnabled(KazGunHes->ItemIndex() > 0);  // the first one is none
}

void TUcHesKodTanForm::KalemBeforePost(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    if (Count(*page.query, u"SIRA_NO") == 0) {
        ShowMessageBox(GetIdText(500), InformationMessage);
        page.number->SetFocus();
        Abort();
    }
    // After the post the state no longer tells a new item from a changed one, so it is noted here.
    postsNewItem_ = page.query->State() == TDataSetState::Insert;
    BeginWith(*page.query);
}

void TUcHesKodTanForm::KalemAfterPost(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    page.number->SetFocus();
    try {
        CompleteWith(*page.query, [&] {
            // Going through the employees' lines is needed only for a new item or a changed
            // amount. Changing ISCI from 750 to 1750 does it, changing GV alone does not.
            if (postsNewItem_ || IsItemChanged(page)) ReflectIntoLines(page);
        });
    } catch (const ELineNotStored&) {
        // By now the item has been rolled back together with the lines. The user is sent to the
        // page of the code.
        ShowMessageBox(GetIdText(392), InformationMessage);
        Sayfalar->SetActivePage(HesapSayfa);
        HesapKodu->SetFocus();
    } catch (const Exception& error) {
        ShowMessageBox(error.Message(), ErrorMessage);
    }
    ShowItems(page);
}

bool TUcHesKodTanForm::IsItemChanged(const ItemPage& page) const {
    const TDataSet& item = *page.query;
    // An exemption counts as changed only by GV_MUAF, and only while HESAPLANACAK is 1. For the
    // other types any one of the four values is enough.
    if (page.type == Exemption)
        return Amount(item, u"GV_MUAF") != page.Eski_IsciCDeg && Count(Sirket(), u"HESAPLANACAK") == 1;
    return Text(item, u"CARPAN") != page.Eski_carpanlar || Amount(item, u"MEMUR") != page.Eski_MemurCdeg ||
           Count(item, u"IYEDEK2") != page.Eski_NeteYazilsin || Amount(item, u"ISCI") != page.Eski_IsciCDeg;
}

void TUcHesKodTanForm::ReflectIntoLines(const ItemPage& page) {
    struct Cleared {
        // The destructor empties the status bar even when an exception ends the work.
        ~Cleared() { MirMainForm->YazStatusBar({}); }
    } cleared;
    ReflectItem(*page.query, *Qu_Hesap, Sirket(),
                [](const QString& SicilNo) { MirMainForm->YazStatusBar(u"YANSITILIYOR ... "_s + SicilNo); });
}

void TUcHesKodTanForm::KalemBeforeDelete(TObject* Sender) { BeginWith(*PageOf(Sender).query); }

void TUcHesKodTanForm::KalemAfterDelete(TObject* Sender) {
    const ItemPage& page = PageOf(Sender);
    // Nothing else depends on an item's delete, but the transaction begun before it still has to
    // be committed.
    CompleteWith(*page.query, [] {});
    ShowItems(page);
}

#include "moc_uc_hes_kod_tan_form.cpp"
