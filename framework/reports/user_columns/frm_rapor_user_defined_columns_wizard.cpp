/*
 * Leads the user through three pages that define extra report columns: the keys taken from the
 * report, the query that joins to them, and the result fields to show. The editors show the
 * selected line of a list, and CommitKey and CommitResult write them back to draft_. After each
 * commit or deletion ShowLists renumbers the entries and resets the editors. The query text stays
 * in its control until FinishWizard or CloseQuery copies it. FinishWizard hands the draft to the
 * manager only after CheckDefinition has run the query, while ClearAllDefinitions changes the
 * manager at once.
 */
#include "framework/reports/user_columns/frm_rapor_user_defined_columns_wizard.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/grid_box_params.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/text_routines.h"
#include "framework/reports/user_columns/column_query.h"
#include "platform/controls/standard.h"

#include "framework/reports/user_columns/frm_rapor_user_defined_columns_wizard.form.inc"

namespace {

enum Text {
    SaveText = -364,
    AtMostText = -713,
    EqualText = -1230,
    DeleteQuestion = -1398,
    YesText = -1558,
    ColumnText = -2609,
    NotEqualText = -4214,
    NextText = -6245,
    ClearAllText = -7178,
    InsertKeyText = -7179,
    KeysText = -7180,
    CellValueText = -7190,
    UpForwardText = -7191,
    KeyNameText = -7207,
    CarriedKeysText = -7208,
    InvalidQueryText = -7209,
    KeyCountText = -7210,
    // ObjectionTo uses the same number, so a query without the key table gets the same text from
    // both checks.
    NoKeyTableText = -7211,
};
// Counts only the vUpForward keys. Each of them costs UpdateValidatedResult a pass over the rows
// of all sheets, while Validate collects the other keys cell by cell.
constexpr int MaxCarriedKeyCount = 3;

// Returns the entry of the selected line, or null while a new one is being entered.
template <class Entry>
Entry* FindChosenEntry(const TListView& list, std::vector<Entry>& entries) {
    // The index of a line is the index of its entry, because ShowLists fills the list in the order
    // of the vector. An index of -1 becomes a huge size_t and fails the size check, too. The
    // result points into the vector, so it must not be used after an insertion or a removal.
    const TListItem* const line = list.Selected();
    return line && line->Selected() && size_t(line->Index()) < entries.size() ? &entries[size_t(line->Index())]
                                                                              : nullptr;
}

void AddLine(TListView& list, const QStringList& texts) {
    TListItem* const line = list.Add();
    // The first text goes to index -1, the line's own column. The others become the subitems 0, 1
    // and so on.
    for (int i = 0; i < texts.size(); ++i) line->SetSubItem(i - 1, texts[i]);
}

bool ConfirmDeletion() { return ShowMessageBox(GetIdText(DeleteQuestion), ConfirmationMessage) == mrYes; }

}  // namespace

// The form keeps the address of the manager, so the manager must live longer than the form.
std::unique_ptr<TfrmRaporUserDefinedColumnsWizard> TfrmRaporUserDefinedColumnsWizard::AlterCreate(
    TUserDefinedReportFieldsManager& manager) {
    std::unique_ptr<TfrmRaporUserDefinedColumnsWizard> form(
        CreateComponent<TfrmRaporUserDefinedColumnsWizard>(nullptr, -1, -1));
    form->manager_ = &manager;
    // Copies only the definition. The draft keeps its own SessionId, so testing its query doesn't
    // touch the keys that the report has stored.
    static_cast<UserColumnsDefinition&>(form->draft_) = manager;
    form->Sorgu->SetText(manager.QueryText.trimmed());
    // Read back from the control, so that anything the control changes in the text is part of
    // unchanged_, too. Otherwise CloseQuery could ask about changes that the user didn't make.
    form->draft_.QueryText = form->Sorgu->Text().trimmed();
    form->unchanged_ = form->draft_.Serialize(false);
    // The choices must exist before ShowLists, which selects them by index.
    form->FillWizardChoices();
    form->ShowLists();
    form->SayfalarChange(nullptr);
    return form;
}

void TfrmRaporUserDefinedColumnsWizard::FillWizardChoices() {
    QStringList letters;
    // The letters of column 0 are empty, so the first entry means "no column" and the index of
    // each entry is its column number. Entry 3 is column 3, and the commits store the index as it
    // is.
    for (int column = 0; column <= 256; ++column) letters += ReportColumnLetters(column);
    for (TComboBox* list : {Kolon, DonusKolonu, BaslikKolonu, VeriKolonu}) list->Items()->Append(letters);
    // The commits also cast the index in the following lists to an enum value. So the order of the
    // entries must stay that of TZDSType, TValuationType and TRuleOperand.
    for (int kind = zdstNone; kind <= zdstDovFiyat; ++kind) SayiTuru->Items()->Add(GetZDSTypeText(kind));
    Degerleme->Items()->Append({GetIdText(CellValueText), GetIdText(UpForwardText)});
    for (TComboBox* list : {AramaIsleci, BaslikIsleci, VeriIsleci})
        list->Items()->Append({GetIdText(EqualText), GetIdText(NotEqualText)});
    // Only the rules of a result field offer this third operand, not the search of a key.
    for (TComboBox* list : {BaslikIsleci, VeriIsleci}) list->Items()->Add(u"Benzer"_s);
    Ornek->SetCaption(
        u"//Örnek Sorgu ..\nSELECT B.* FROM  TBLANAHTARSAHALAR A\n"
        "LEFT OUTER JOIN #KULLANILAC ÖZEL TABLOYU YAZINIZ#  B ON (B.CARI_KOD=A."_s +
        KeyColumn(u"ANAHTAR1"_s) + u')');
}

// Numbers the keys by their positions, which decide in which column of the key table their values are stored.
void TfrmRaporUserDefinedColumnsWizard::ShowLists() {
    Anahtarlar->Clear();
    for (TUserDefinedKeyField& key : draft_.UserDefinedKeyFieldList) {
        // The count is taken before the line is added, so the keys get the numbers 1, 2, 3, while
        // the result fields below start at 0.
        key.Id = Anahtarlar->Count() + 1;
        AddLine(*Anahtarlar, {ReportColumnLetters(key.ColumnUsedQuery), key.ValuationTypeDesc(), key.SearchValue,
                              ReportColumnLetters(key.ReturnValueColumn)});
    }
    Sonuclar->Clear();
    for (TResultField& field : draft_.ResultFields) {
        field.Id = Sonuclar->Count();
        AddLine(*Sonuclar, {field.FieldName, field.Caption, GetZDSTypeText(field.ZDSType),
                            field.Rule ? GetIdText(YesText) : QString()});
    }
    // The refilled lists have no selected line, so both calls load default values into the
    // editors.
    ShowKeyFieldControls(nullptr);
    ShowResultFieldControls(nullptr);
}

// Must be called after the editors are loaded, because it depends on the loaded choices and may
// discard the search text.
void TfrmRaporUserDefinedColumnsWizard::EnableEditors(TObject*) {
    Kurallar->SetEnabled(Kural->Checked());
    const bool searches = Degerleme->ItemIndex() == vUpForward;
    for (TControl* control : std::initializer_list<TControl*>{AramaIsleci, AramaDegeri, DonusKolonu, DonusKolonu_L})
        control->SetEnabled(searches);
    if (searches) return;
    // A vCellValue key takes its value straight from its column. Resetting the search here keeps a
    // leftover condition from being stored with it.
    AramaDegeri->Clear();
    AramaIsleci->SetItemIndex(rEqual);
}

// Deletes the selected entry of the open page; the query page has none. The remaining entries are
// renumbered: after key 2 of 3 is deleted, the former key 3 is number 2, and its values go to the
// column for ANAHTAR2.
void TfrmRaporUserDefinedColumnsWizard::DeleteChosen(TObject* Sender) {
    const auto remove = [](const TListView& list, auto& entries) {
        const auto* const entry = FindChosenEntry(list, entries);
        if (!entry || !ConfirmDeletion()) return false;
        entries.erase(entries.begin() + (entry - entries.data()));
        return true;
    };
    const TTabSheet* const page = Sayfalar->ActivePage();
    if (page == AnahtarSayfasi && remove(*Anahtarlar, draft_.UserDefinedKeyFieldList)) NewKeyField(Sender);
    if (page == SonucSayfasi && remove(*Sonuclar, draft_.ResultFields)) NewResultField(Sender);
}

void TfrmRaporUserDefinedColumnsWizard::WndProc(TMessage& message) {
    TZelForm::WndProc(message);
    // Only record commands are handled here, after the base class has seen the message. They act
    // on the list of the open page and do nothing on the query page.
    if (message.Msg != FormMessage::Record) return;
    if (message.WParam == zdsDelete) DeleteChosen(this);
    if (message.WParam == zdsPost && Sayfalar->ActivePage() == AnahtarSayfasi) CommitKey(this);
    if (message.WParam == zdsPost && Sayfalar->ActivePage() == SonucSayfasi) CommitResult(this);
}

// --- Keys ---

void TfrmRaporUserDefinedColumnsWizard::NewKeyField(TObject*) {
    // Refilling the list drops the selection, so the next CommitKey adds a key instead of changing
    // one.
    ShowLists();
    Kolon->SetFocus();
}

void TfrmRaporUserDefinedColumnsWizard::ShowKeyFieldControls(TObject*) {
    const TUserDefinedKeyField* const chosen = FindChosenEntry(*Anahtarlar, draft_.UserDefinedKeyFieldList);
    const TUserDefinedKeyField key = chosen ? *chosen : TUserDefinedKeyField();
    // A column below 0 is shown as the empty first entry.
    Kolon->SetItemIndex(std::max(key.ColumnUsedQuery, 0));
    Degerleme->SetItemIndex(key.ValuationType);
    AramaIsleci->SetItemIndex(key.SearchOperand);
    AramaDegeri->SetText(key.SearchValue);
    DonusKolonu->SetItemIndex(std::max(key.ReturnValueColumn, 0));
    EnableEditors(nullptr);
}

// Changes the selected key, or adds one while there are fewer than MaxKeyCount. Without a column
// nothing is stored.
void TfrmRaporUserDefinedColumnsWizard::CommitKey(TObject* Sender) {
    if (Kolon->ItemIndex() <= 0) return Kolon->SetFocus();
    auto& keys = draft_.UserDefinedKeyFieldList;
    TUserDefinedKeyField* key = FindChosenEntry(*Anahtarlar, keys);
    if (!key && keys.size() < UserColumnsDefinition::MaxKeyCount) key = &keys.emplace_back();
    if (key) {
        key->ColumnUsedQuery = Kolon->ItemIndex();
        key->ValuationType = TValuationType(Degerleme->ItemIndex());
        // The list has no entry for rLike. If nothing is selected, the key keeps the operand that
        // it has.
        if (AramaIsleci->ItemIndex() >= 0) key->SearchOperand = TRuleOperand(AramaIsleci->ItemIndex());
        key->SearchValue = AramaDegeri->Text();
        key->ReturnValueColumn = DonusKolonu->ItemIndex();
    }
    NewKeyField(Sender);
    // A null key means that the limit was reached. The 10 is fixed text and doesn't follow
    // MaxKeyCount.
    if (!key) ShowMessageBox(u"%1 10 %2 "_s.arg(GetIdText(KeyCountText), GetIdText(AtMostText)), ErrorMessage);
}

// --- Result columns ---

void TfrmRaporUserDefinedColumnsWizard::NewResultField(TObject*) {
    ShowLists();
    SahaAdi->SetFocus();
}

void TfrmRaporUserDefinedColumnsWizard::ShowResultFieldControls(TObject*) {
    const TResultField* const chosen = FindChosenEntry(*Sonuclar, draft_.ResultFields);
    const TResultField field = chosen ? *chosen : TResultField();
    SahaAdi->SetText(field.FieldName);
    KolonBasligi->SetText(field.Caption);
    SayiTuru->SetItemIndex(field.ZDSType);
    // The stored color begins with "#", which right(6) drops: "#FF0000" becomes "FF0000".
    // CommitResult puts it back.
    Renk->SetSelected(HtmlToColor(field.Color.right(6)));
    Kalin->SetChecked(field.Bold);
    Italik->SetChecked(field.Italic);
    Kural->SetChecked(field.Rule);
    const auto show = [](const TDefinedColumnsRule& rule, TComboBox* column, TComboBox* operand, TZelEdit* value) {
        column->SetItemIndex(rule.Column);
        operand->SetItemIndex(rule.Operand);
        value->SetText(rule.Value);
    };
    show(field.CaptionRule, BaslikKolonu, BaslikIsleci, BaslikDegeri);
    show(field.DataRule, VeriKolonu, VeriIsleci, VeriDegeri);
    EnableEditors(nullptr);
}

void TfrmRaporUserDefinedColumnsWizard::CommitResult(TObject* Sender) {
    if (SahaAdi->Text().trimmed().isEmpty()) return SahaAdi->SetFocus();
    // While the rules are switched off, default rules are stored, so earlier conditions are not
    // kept.
    const auto ruleOf = [this](const TComboBox* column, const TComboBox* operand, const TZelEdit* value) {
        return Kural->Checked() ? TDefinedColumnsRule{column->ItemIndex(), TRuleOperand(operand->ItemIndex()),
                                                      value->Text().trimmed()}
                                : TDefinedColumnsRule();
    };
    // The entry is replaced as a whole. Its Id is not set here, because ShowLists assigns it from
    // the position.
    TResultField* const chosen = FindChosenEntry(*Sonuclar, draft_.ResultFields);
    (chosen ? *chosen : draft_.ResultFields.emplace_back()) = {
        .FieldName = SahaAdi->Text().trimmed(),
        .Caption = KolonBasligi->Text().trimmed(),
        .Color = u'#' + ColorToHtml(Renk->Selected()),
        .ZDSType = TZDSType(SayiTuru->ItemIndex()),
        .Rule = Kural->Checked(),
        .Bold = Kalin->Checked(),
        .Italic = Italik->Checked(),
        .CaptionRule = ruleOf(BaslikKolonu, BaslikIsleci, BaslikDegeri),
        .DataRule = ruleOf(VeriKolonu, VeriIsleci, VeriDegeri)};
    NewResultField(Sender);
}

// --- Buttons for the next and the previous page ---

void TfrmRaporUserDefinedColumnsWizard::SayfalarChange(TObject*) {
    // The same two buttons serve all pages, so they must be set again after each change of page.
    // Geri clears everything on the first page, inserts a key name on the query page and is hidden
    // on the last.
    const bool isFirst = Sayfalar->ActivePage() == AnahtarSayfasi, isLast = Sayfalar->ActivePage() == SonucSayfasi;
    Geri->SetVisible(!isLast);
    Geri->SetCaption(GetIdText(isFirst ? ClearAllText : InsertKeyText));
    Geri->SetZelButtonType(isFirst ? zbtnDelete : zbtnAdd);
    Ileri->SetCaption(GetIdText(isLast ? SaveText : NextText));
    Ileri->SetZelButtonType(isLast ? zbtnSaveRap : zbtnNext);
}

void TfrmRaporUserDefinedColumnsWizard::GeriClick(TObject*) {
    Sayfalar->ActivePage() == AnahtarSayfasi ? ClearAllDefinitions() : InsertKeyFieldName();
}

// Also stores an entry that is still in the editors and not yet in the list.
void TfrmRaporUserDefinedColumnsWizard::IleriClick(TObject* Sender) {
    if (Sayfalar->ActivePage() == AnahtarSayfasi && Kolon->ItemIndex() > 0) CommitKey(Sender);
    if (Sayfalar->ActivePage() == SonucSayfasi) {
        // Has to come before FinishWizard, which checks and saves only what is in the draft.
        if (!SahaAdi->Text().trimmed().isEmpty()) CommitResult(Sender);
        return FinishWizard();
    }
    Sayfalar->SelectNextPage(true);
    SayfalarChange(Sender);
}

// Takes effect in the manager at once, so closing the wizard without saving doesn't bring the
// definition back.
void TfrmRaporUserDefinedColumnsWizard::ClearAllDefinitions() {
    if (!ConfirmDeletion()) return;
    manager_->OnDeleteItem();
    manager_->ClearItems();
    draft_.ClearItems();
    // FinishWizard and CloseQuery read the query from this control, so clearing the draft alone
    // would not be enough.
    Sorgu->Clear();
    // From now on CloseQuery compares with the cleared draft.
    unchanged_ = draft_.Serialize(false);
    NewKeyField(this);
}

// Appends the column name of the chosen key as a new line of the query. For key 2 the box returns
// "Anahtar2", which becomes "#Anahtar2" on SQL Server and "XAnahtar2" on other databases.
void TfrmRaporUserDefinedColumnsWizard::InsertKeyFieldName() {
    TZelGridBoxParams box(this);
    box.Caption = GetIdText(KeysText);
    box.Width = 550;
    box.Height = 300;
    box.FormBorderStyle = bsSizeable;
    box.ShowButtons = false;
    box.AddGridBoxColumn({.Caption = GetIdText(ColumnText), .FieldName = u"KOLON"_s});
    box.AddGridBoxColumn({.Caption = GetIdText(KeyNameText), .FieldName = u"ANAHTAR"_s});
    box.ReturnField = u"ANAHTAR"_s;
    for (const TUserDefinedKeyField& key : draft_.UserDefinedKeyFieldList)
        box.ListSource.push_back({ReportColumnLetters(key.ColumnUsedQuery), u"Anahtar"_s + QString::number(key.Id)});
    if (ShowGridBox(box) && box.ReturnValue == 1) Sorgu->Lines()->Add(KeyColumn(box.ResultValues().value(0)));
}

// Runs the query last, after the checks that need no database. The first failure opens the page
// where it can be corrected.
bool TfrmRaporUserDefinedColumnsWizard::CheckDefinition() {
    const auto refuse = [this](TTabSheet* page, const QString& text) {
        Sayfalar->SetActivePage(page);
        SayfalarChange(this);
        ShowMessageBox(text, ErrorMessage);
        return false;
    };
    // Three such keys pass, a fourth is refused. The 3 in the message is fixed text, too.
    if (std::ranges::count(draft_.UserDefinedKeyFieldList, vUpForward, &TUserDefinedKeyField::ValuationType) >
        MaxCarriedKeyCount)
        return refuse(AnahtarSayfasi, u"%1 3 %2 "_s.arg(GetIdText(CarriedKeysText), GetIdText(AtMostText)));
    // simplified() turns line breaks and repeated spaces into single spaces, so the clause may be
    // spread over lines. This only searches the text; the strict check is ObjectionTo, which
    // DataQuery reaches through BuildKeyedSelect.
    if (!UpperAscii(draft_.QueryText.simplified()).contains(u"FROM "_s + KeyTable + u" A"_s))
        return refuse(SorguSayfasi, GetIdText(NoKeyTableText));
    // No keys are stored under the draft's SessionId, so no rows are expected. But the result
    // shows whether the statement runs and which fields it returns.
    const std::unique_ptr<TXQuery> query = draft_.DataQuery();
    if (!query) return refuse(SorguSayfasi, GetIdText(InvalidQueryText) + u"\r\n"_s + draft_.LastError);
    for (const TResultField& field : draft_.ResultFields)
        if (!query->FindField(field.FieldName))
            return refuse(
                SonucSayfasi,
                u"Tanımlanan sorgu saha adı [ %1 ] kolon sorgu tanımında bulunmamaktadır."_s.arg(field.FieldName));
    return true;
}

// If the check fails, the form stays open and the manager keeps its old definition.
void TfrmRaporUserDefinedColumnsWizard::FinishWizard() {
    draft_.QueryText = Sorgu->Text().trimmed();
    if (!CheckDefinition()) return;
    // Assigns only the definition, so the manager keeps its own SessionId and the keys collected
    // for its report.
    static_cast<UserColumnsDefinition&>(*manager_) = draft_;
    manager_->OnSaveItem();
    ModalResult = mrOk;
}

bool TfrmRaporUserDefinedColumnsWizard::CloseQuery() {
    draft_.QueryText = Sorgu->Text().trimmed();
    // FinishWizard sets mrOk after saving, so no question is asked then.
    const bool losesInput = ModalResult != mrOk && draft_.Serialize(false) != unchanged_;
    if (losesInput && ShowMessageBox(u"Değişiklikler kaydedilmeden çıkılsın mı?"_s, ConfirmationMessage) != mrYes)
        return false;
    return TZelForm::CloseQuery();
}

#include "moc_frm_rapor_user_defined_columns_wizard.cpp"
