/*
 * Edits which visuals a form shows and the conditions that limit their rows. One tab works on the
 * FORMGORSEL rows of the form through Query, the other on the FORMGORSELKISIT rows of the current
 * visual through QryKisit, and the new, delete and save buttons act on the query of the shown tab.
 * The Tag of edtGorsel holds the id of the visual whose code it displays, and posting stores that
 * id. Showing the condition tab creates the engine that the test button needs. The checks before a
 * post or delete stop it with Abort.
 */
#include "framework/visuals/data_vis.h"

#include "framework/controls/db_number.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_label.h"
#include "framework/data/session_branch.h"
#include "framework/data/sql.h"
#include "framework/forms/sube_isletme.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/zelvar_grid2.h"
#include "framework/visuals/custom_grafik.h"
#include "framework/visuals/row_filter.h"
#include "framework/visuals/stored_query.h"
#include "platform/components/guarded.h"
#include "platform/controls/standard.h"
#include "platform/data/data_source.h"
#include "platform/data_controls/db_memo.h"
#include "platform/data_controls/db_radio_group.h"
#include "framework/visuals/data_vis.form.inc"

namespace {

enum Text {
    BranchText = -783,
    OperatorText = -1909,
    QuerySourceText = -2685,
    BusinessUnitText = -6105,
    NameText = -6552,
    CodeText = -6646,
    LookupText = -6647,
    FieldText = -7198,
    SourceText = -7199,
    FormSourceText = -7200,
    ValueText = -7201,
    BadQueryText = -7205,
    OtherBranchText = -7212,
};
// These numbers are stored in KAYNAK, so existing conditions depend on them.
enum Source { FromForm, FromQuery };
constexpr int DashboardModule = 22, VisualsProgram = 72, EditorProgram = 91;
constexpr int Everywhere = -1;  // code for all business units or all branches

// Initialising this variable installs the editor in DesignFormVisuals. Its value isn't read
// afterwards.
[[maybe_unused]] const auto offeredToForms = DesignFormVisuals = [](TBasisZelForm& form, const QStringList& edits) {
    const std::unique_ptr<TForm> editor(CreateComponent<TfrmDataVis>(form, edits));
    editor->ShowModal();
};

// A session for which AdminMi holds passes without a look at the single right.
bool HasEditorRight(UserOperation operation, bool showsRefusal = false) {
    return Session().AdminMi() || CheckUserRight(DashboardModule, EditorProgram, operation, 0, showsRefusal, false, {});
}

// Only the state of the query tells whether the post adds a row or changes one, and each needs its
// own right.
void RequireRightToPost(const TXQuery& query) {
    if (!HasEditorRight(query.State() == TDataSetState::Insert ? InsertOperation : EditOperation, true)) Abort();
}

// If the condition doesn't hold, this doesn't return: Abort also ends the calling handler, and
// with it the post that it guards. Without a refusal text only the focus shows what is missing.
void Require(bool holds, TWinControl& place, const QString& refusal = {}) {
    if (holds) return;
    if (!refusal.isEmpty()) ShowMessageBox(refusal, ErrorMessage);
    place.SetFocus();
    Abort();
}

void SetTitles(TZelvarGrid2& grid, std::initializer_list<Text> titles) {
    int column = 0;
    for (const Text title : titles) grid.StrColumns()->Item(column++)->SetTitle(GetTextById(title));
}

QString CellOf(const TZelvarGrid2& grid, const QString& field, int record) {
    return grid.Cells(grid.ColumnIndexByFieldName(field), record);
}

void SetCell(TZelvarGrid2& grid, const QString& field, int record, const QString& text) {
    grid.SetCells(grid.ColumnIndexByFieldName(field), record, text);
}

// Items and values get the same names, so the stored value is the name that the user sees.
void FillChoices(TZelComboBox& combo, const QStringList& names) {
    for (TStrings* const list : {combo.Items(), combo.Values()}) {
        list->Clear();
        list->Append(names);
    }
}

void OpenInGrid(TXQuery& query, TZelvarGrid2& grid, const QString& select) {
    query.Close();
    query.SQL()->SetText(select);
    grid.SetSQL(query.SQL());
    query.Open();
    grid.SetActive(true);
}

// An id without a row gives two empty texts.
std::pair<QString, QString> CodeAndNameOf(int visual) {
    for (const TXQuery& row : Rows(Sql(u"SELECT KOD,GORSELADI FROM DWGORSEL WHERE INCKEYNO=%1", visual)))
        return {row.Field(0)->AsString(), row.Field(1)->AsString()};
    return {};
}

}  // namespace

TDWEngineForTest::TDWEngineForTest(std::shared_ptr<TGorsel> visual, int dataSet) : Yerlesim{std::move(visual), {}, 0} {
    TXQuery row(nullptr);
    // The alias VERIKOD gives the code the same column name as in VisualsSql, because Load reads
    // rows of both kinds. If the data set isn't found, VERISETI stays as the caller filled it.
    if (row.RecSQL(Sql(u"SELECT V.*, V.KOD VERIKOD FROM DWVERISETI V WHERE V.INCKEYNO=%1", dataSet)))
        Yerlesim.Gorsel->VERISETI.Load(dataSet, row);
}

// The visual is reached through a shared pointer, so this const method still refreshes the data
// set of everyone who holds that visual.
QStringList TDWEngineForTest::GetFields() const {
    TVeriSeti& data = Yerlesim.Gorsel->VERISETI;
    data.Refresh();
    QStringList names;
    for (int i = 0; i < data.Dataset.FieldCount(); ++i) names.append(data.Dataset.Field(i)->FieldName);
    return names;
}

void TDWEngineForTest::ShowTestForm(TComponent* owner) const { ShowCustomGrafik(owner, Yerlesim, &FilterDic); }

// --- The window ---

TfrmDataVis::TfrmDataVis(TBasisZelForm& owner, const QStringList& edits) : TZelForm(&owner), fFormName(owner.Name()) {
    constexpr int longestText = 255;
    // Both lists must stay parallel, because btnTestClick finds a text by the position of its
    // name. Only the first bar separates: "edtKod|A|1" gives the name edtKod and the text "A|1".
    for (const QString& edit : edits) {
        editNames_.append(edit.section(u'|', 0, 0));
        fDegerList.append(edit.section(u'|', 1).left(longestText));
    }
}

void TfrmDataVis::FormCreate(TObject*) {
    pgMain->SetActivePage(tsGorsel);
    Query->GetLastRecordId = QryKisit->GetLastRecordId = true;
    SetTitles(*grdMain, {BusinessUnitText, BranchText, CodeText, NameText});
    SetTitles(*grdKisit, {FieldText, OperatorText, SourceText, ValueText});
    FillChoices(*cmbDeger, editNames_);
    rgKisitKaynagi->Items()->Append({GetTextById(FormSourceText), GetTextById(QuerySourceText)});
    // The values are the numbers of Source in the order of the captions, so the handlers can
    // compare Value() with them.
    rgKisitKaynagi->Values()->Append({QString::number(FromForm), QString::number(FromQuery)});
    for (const FilterOperator& comparison : FilterOperators()) {
        cmbOperator->Items()->Add(comparison.Caption());
        cmbOperator->Values()->Add(comparison.code.toString());
    }
}

void TfrmDataVis::FormShow(TObject*) {
    for (TControl* const button : {btnNew, btnKisitNew}) button->SetEnabled(HasEditorRight(InsertOperation));
    for (TControl* const button : {btnDel, btnKisitDel}) button->SetEnabled(HasEditorRight(DeleteOperation));
    // Either right enables saving, because it isn't known yet whether a row will be added or
    // changed. RequireRightToPost checks the exact right later.
    for (TControl* const button : {btnPost, btnKisitSave})
        button->SetEnabled(HasEditorRight(InsertOperation) || HasEditorRight(EditOperation));
    // Has to run before the query is opened, because QueryAfterOpen depends on the visibility that
    // is set here.
    SetupSubeIsletme();
    // A row is found by its own number INCKEYNO, because the same GORSELID can also be in rows of other forms.
    OpenInGrid(
        *Query, *grdMain,
        Sql(u"SELECT * FROM FORMGORSEL WHERE FORMNAME=%1 AND GORSELID IN (SELECT INCKEYNO FROM DWGORSEL)", fFormName));
    ZelFormFocus(edtGorsel);
}

void TfrmDataVis::SetupSubeIsletme() {
    const SessionBranch branch = SessionBranch::Read();
    Query->DefDBValExceptions = u"ISLETME_KODU;SUBE_KODU"_s;
    // Business unit 0 is treated as the holding.
    SubeIsl->Holdingmi = branch.BusinessUnit == 0;
    SubeIsl->Merkezmi = branch.IsHeadOffice;
    SubeIsl->Isletme_Kodu = qint16(branch.BusinessUnit);
    SubeIsl->Sube_Kodu = qint16(branch.Code);
    SubeIsl->IsletmeKodu()->SetText(QString::number(branch.BusinessUnit));
    SubeIsl->IsletmeRehberiAyarla();
    SubeIsl->SubeRehberiAyarla();
    SubeIsl->Entegre = IsProductId2();
    SubeIsl->SetVisible(Session().ZelvarPrg() == npProf && !SubeIsl->Entegre);  // only the general line has branches
}

bool TfrmDataVis::ShowsConditions() const { return pgMain->ActivePage() == tsKisit; }

// Offers to save the condition that is being entered, because the conditions are read again for the next visual.
void TfrmDataVis::pgMainChanging(TObject*, bool&) {
    // The active page is still the one being left. If the user answers yes and QryKisitBeforePost
    // refuses the condition, its Abort leaves this method before the query is closed, so the entry
    // isn't lost.
    if (ShowsConditions() && QryKisit->Active() && QryKisit->AnyFieldEdited() &&
        ShowMessageBox(u"Girilen kısıt kaydedilsin mi?"_s, QuestionMessage) == mrYes)
        QryKisit->Post();
    if (ShowsConditions()) QryKisit->Close();
}

void TfrmDataVis::btnNewClick(TObject*) {
    // For a visual, this leads to QueryAfterInsert, which empties the edits and hides the
    // condition tab until the row is saved.
    ShownQuery().Insert();
    ShowsConditions() ? cmbSahalar->SetFocus() : edtGorsel->SetFocus();
}

void TfrmDataVis::btnDelClick(TObject*) { ShownQuery().Delete(); }

void TfrmDataVis::btnPostClick(TObject*) { ShowsConditions() ? QryKisit->Post() : SaveVisual(); }

void TfrmDataVis::QueryBeforeDelete(TObject*) {
    if (!HasEditorRight(DeleteOperation, true)) Abort();
}

// --- Visuals ---

void TfrmDataVis::ShowVisual(int id) {
    const auto [code, name] = CodeAndNameOf(id);
    // The Tag is the id behind the displayed code. edtGorselExit compares with it to notice a
    // change, and QueryBeforePost writes it to the row.
    edtGorsel->Tag = id;
    edtGorsel->SetText(code);
    edtGorselAdi->SetText(name);
    // Conditions refer to the INCKEYNO of a saved FORMGORSEL row, so they can't be entered while
    // that row is still being inserted.
    tsKisit->SetTabVisible(id != 0 && Query->State() != TDataSetState::Insert);
}

bool TfrmDataVis::FindVisual(int id) {
    const int row =
        int(ReadNumber(Sql(u"SELECT INCKEYNO FROM FORMGORSEL WHERE FORMNAME=%1 AND GORSELID=%2", fFormName, id)));
    // A row number of 0 means that the form doesn't have this visual. The query then stays on its
    // current row.
    return row != 0 && Query->FindKey({row});
}

// Returns to the saved visual, so that the next conditions are entered for it.
void TfrmDataVis::SaveVisual() {
    // The id is read before the post, because a change of the current row afterwards can make
    // dsQueryDataChange overwrite the Tag.
    const int id = int(edtGorsel->Tag);
    Query->Post();
    FindVisual(id);
}

void TfrmDataVis::QueryAfterOpen(TObject*) {
    if (SubeIsl->Visible()) SubeIsl->AfterOpen();  // AfterOpen would show it again
}

void TfrmDataVis::QueryAfterInsert(TObject*) {
    SubeIsl->AfterInsert(*Query);
    // Removes the id of the previous visual. QueryBeforePost refuses the new row until another one
    // has been chosen.
    ShowVisual(0);
}

void TfrmDataVis::dsQueryDataChange(TObject*, TField* Field) {
    if (!Query->Active()) return;
    if (!Field || !SameName(Field->FieldName, u"SUBE_KODU")) SubeIsl->AfterDataChange();
    // Field is null if the record as a whole has changed, for example after a move to another row.
    // While a row is being entered, the edit can already contain another code than the row, so it
    // is refreshed in the browse state only.
    if (!Field && Query->State() == TDataSetState::Browse)
        ShowVisual(int(Query->FieldByName(u"GORSELID")->AsInteger()));
}

// Resolves the code that was typed. An empty code starts a new row, an unknown one is refused, the
// code of a visual that the form already has moves to its row, and another one starts a new row
// with that visual.
void TfrmDataVis::edtGorselExit(TObject*) {
    if (!Query->Active()) return;
    const QString code = edtGorsel->Text();
    if (code.isEmpty()) return Query->Insert();
    const int id = int(ReadNumber(Sql(u"SELECT GORSELID FROM DWGORSELREH WHERE KOD=%1", code)));
    Require(id != 0, *edtGorsel, u"Bu kodla tanımlı bir görsel yok: "_s + code);
    // Passing through the edit without a change must not move the query away from a row that is
    // being entered.
    if (id == edtGorsel->Tag) return;
    if (!FindVisual(id)) {
        Query->Insert();
        Query->FieldByName(u"GORSELID")->SetAsInteger(id);
    }
    // Insert has emptied the edits through QueryAfterInsert, so the code, the name and the Tag are
    // set again.
    ShowVisual(id);
}

void TfrmDataVis::RehberBtn1Click(TObject*) {
    edtGorsel->SetFocus();
    // Cleared first, so that an empty value afterwards means that nothing was chosen, and not a
    // value left by an earlier lookup.
    ThreadLastValue.clear();
    ShowLookup({.table = u"DWGORSELREH"_s,
                .columns = {{u"KOD"_s, GetTextById(CodeText)}, {u"GORSELADI"_s, GetTextById(NameText)}},
                .title = GetTextById(LookupText)});
    if (ThreadLastValue.isEmpty()) return;
    edtGorsel->SetText(ThreadLastValue);
    // Setting the text doesn't leave the edit, so the chosen code is resolved by a direct call.
    edtGorselExit(edtGorsel);
}

void TfrmDataVis::lblGorselZellinkExecute(TObject*) {
    TZelFormLink& link = *lblGorsel->ZelFormLink();
    link.ModulNo = DashboardModule;
    link.ProgramNo = VisualsProgram;
    link.Clear();
    link.AddControl(u"ZelGorselKodu"_s, edtGorsel->Text());
}

void TfrmDataVis::GolgeGorselEnter(TObject*) {
    // The focus moves before the save, so that the user is already back in the edit if the post is
    // refused.
    edtGorsel->SetFocus();
    SaveVisual();
}

// Compares the business unit and branch of the visual's data set with those of the row. A data set
// for 1 and -1 fits a row for 1 and 5, but one for 1 and 3 doesn't. If its business unit is -1,
// the branch isn't compared. A visual without a data set gives no row in the inner join and is
// refused.
bool TfrmDataVis::CheckGorselScope() const {
    const auto fits = [this](const TXQuery& data, QStringView column) {
        return data.FieldByName(column)->AsInteger() == Query->FieldByName(column)->AsInteger();
    };
    for (const TXQuery& data : Rows(Sql(u"SELECT V.ISLETME_KODU,V.SUBE_KODU FROM DWGORSEL G INNER JOIN DWVERISETI V "
                                        "ON G.VERISETIID=V.INCKEYNO WHERE G.INCKEYNO=%1",
                                        edtGorsel->Tag)))
        return data.Field(0)->AsInteger() == Everywhere ||
               (fits(data, u"ISLETME_KODU") && (data.Field(1)->AsInteger() == Everywhere || fits(data, u"SUBE_KODU")));
    return false;
}

void TfrmDataVis::QueryBeforePost(TObject*) {
    // Comes first, because the later checks and the stored GORSELID rely on the Tag.
    Require(!edtGorsel->Text().isEmpty() && edtGorsel->Tag != 0, *edtGorsel);
    RequireRightToPost(*Query);
    Require(CheckGorselScope(), *edtGorsel, GetTextById(OtherBranchText));
    Query->FieldByName(u"GORSELID")->SetAsInteger(edtGorsel->Tag);
    Query->FieldByName(u"FORMNAME")->SetAsString(fFormName);
    // A result of 1 points to the business unit and 2 to the branch, and the focus goes to that
    // control.
    const int wrong = SubeIsl->BeforePost(*Query);
    Require(wrong != 1, *SubeIsl->IsletmeKodu());
    Require(wrong != 2, *SubeIsl->SubeKodu());
}

void TfrmDataVis::QueryAfterDelete(TObject*) {
    // Finds the conditions by their missing parent, so the number of the deleted row isn't needed.
    // This covers the rows of all forms, not only this one.
    ExecuteSql(u"DELETE FROM FORMGORSELKISIT WHERE FORMGORSELID NOT IN (SELECT INCKEYNO FROM FORMGORSEL)"_s);
}

void TfrmDataVis::grdMainWriteData(int record) {
    // The grid's SELECT reads only FORMGORSEL, so code and name are looked up for each record.
    const auto [code, name] = CodeAndNameOf(CellOf(*grdMain, u"GORSELID"_s, record).toInt());
    SetCell(*grdMain, u"KOD"_s, record, code);
    SetCell(*grdMain, u"GORSELADI"_s, record, name);
}

void TfrmDataVis::grdMainAfterNavigate(TObject*) {
    ShowVisual(int(Query->FieldByName(u"GORSELID")->AsInteger()));
    edtGorsel->SetFocus();
}

// --- Conditions ---

QString TfrmDataVis::ConditionsSql() const {
    // Conditions belong to the row of this form and not to the visual itself, so the same visual
    // can have other conditions in another form.
    return Sql(u"SELECT * FROM FORMGORSELKISIT WHERE FORMGORSELID=%1", Query->FieldByName(u"INCKEYNO")->AsInteger());
}

void TfrmDataVis::tsKisitShow(TObject*) {
    if (!Query->Active()) return;
    // A new engine for each showing of the tab, so that neither the visual nor the filters of an
    // earlier test remain.
    DWEngineForTest.emplace(int(Query->FieldByName(u"GORSELID")->AsInteger()));
    // Emptied beforehand, so that a failing data set doesn't leave the fields of the previous
    // visual in the list.
    FillChoices(*cmbSahalar, {});
    // The user can correct the conditions even if the data set fails.
    Guarded([this] { FillChoices(*cmbSahalar, DWEngineForTest->GetFields()); });
    OpenInGrid(*QryKisit, *grdKisit, ConditionsSql());
}

void TfrmDataVis::QryKisitAfterInsert(TObject*) {
    QryKisit->EnabledInternalEdit();
    QryKisit->FieldByName(u"KAYNAK")->SetAsInteger(FromForm);
    QryKisit->DisableInternalEdit();
}

void TfrmDataVis::rgKisitKaynagiChange(TObject*) {
    const bool fromQuery = rgKisitKaynagi->Value().toInt() == FromQuery;
    pnlSorgu->SetVisible(fromQuery);
    lblDeger->SetVisible(!fromQuery);
    cmbDeger->SetVisible(!fromQuery);
}

void TfrmDataVis::GolgeKisitEnter(TObject*) {
    cmbSahalar->SetFocus();
    QryKisit->Post();
}

void TfrmDataVis::QryKisitBeforePost(TObject*) {
    const auto text = [this](QStringView column) { return QryKisit->FieldByName(column)->AsString(); };
    // An empty KAYNAK becomes 0, which is FromForm, and is stored as that number below.
    const int source = text(u"KAYNAK").toInt();
    const QString value = text(u"KISITDEGERI");
    Require(!text(u"SAHA").isEmpty(), *cmbSahalar);
    Require(!text(u"OPERATOR").isEmpty(), *cmbOperator);
    Require(!value.isEmpty(), source == FromQuery ? static_cast<TWinControl&>(*memSorgu) : *cmbDeger);
    RequireRightToPost(*QryKisit);
    // Both sources use the same column. If the user has changed the source, it can still contain a query, which is not
    // the name of an edit.
    if (source == FromForm) Require(editNames_.contains(value), *cmbDeger, u"Kısıt değerini listeden seçiniz."_s);
    try {
        // Constructing the object is the test: it throws if the query can't be used, and the
        // object itself is discarded at once.
        if (source == FromQuery) StoredQuery tried(value);
    } catch (const Exception&) {
        // Abort is thrown inside the handler, so this try block doesn't catch it and the post
        // ends.
        Require(false, *memSorgu, GetTextById(BadQueryText) + u"\r\nSELECT "_s + value);
    }
    QryKisit->FieldByName(u"KAYNAK")->SetAsInteger(source);
    QryKisit->FieldByName(u"FORMGORSELID")->SetValue(Query->FieldByName(u"INCKEYNO")->Value());
}

void TfrmDataVis::grdKisitWriteData(int record) {
    constexpr int shownLetters = 100;
    TZelvarGrid2& grid = *grdKisit;
    // Null for an unknown operator code, whose caption then stays empty.
    const FilterOperator* const comparison = FindFilterOperator(CellOf(grid, u"OPERATOR"_s, record));
    const bool fromQuery = CellOf(grid, u"KAYNAK"_s, record).toInt() == FromQuery;
    SetCell(grid, u"OPERATOR_ACK"_s, record, comparison ? comparison->Caption() : QString());
    SetCell(grid, u"KAYNAK_ACK"_s, record, GetTextById(fromQuery ? QuerySourceText : FormSourceText));
    // The value can be a whole query, so the grid shows only its beginning.
    SetCell(grid, u"DEGER_ACK"_s, record, CellOf(grid, u"KISITDEGERI"_s, record).left(shownLetters));
}

void TfrmDataVis::btnTestClick(TObject*) {
    QStringList filters;
    // Reads the saved conditions from the database. One that is still being entered doesn't take
    // part in the test.
    for (const TXQuery& row : Rows(ConditionsSql())) {
        const int source = int(row.FieldByName(u"KAYNAK")->AsInteger());
        const QString value = row.FieldByName(u"KISITDEGERI")->AsString();
        // Builds field, operator, source and value, separated by bars. A condition on KOD with
        // operator X and the edit edtKod, whose text was A1, becomes "KOD|X|0|edtKod|A1". With a
        // query as its source, it ends with the query.
        QStringList parts{row.FieldByName(u"SAHA")->AsString(), row.FieldByName(u"OPERATOR")->AsString(),
                          QString::number(source), value};
        // If the form no longer has the edit, indexOf gives -1 and value() an empty text.
        if (source == FromForm) parts.append(fDegerList.value(editNames_.indexOf(value)));
        filters.append(parts.join(u'|'));
    }
    // The visual is entered even if it has no conditions, because the engine loads just the
    // visuals that are keys here.
    DWEngineForTest->FilterDic = {{DWEngineForTest->Yerlesim.Gorsel->INCKEYNO, filters}};
    DWEngineForTest->ShowTestForm(this);
}

#include "moc_data_vis.cpp"
