/*
 * Runs the selection window of a report: the user chooses restrictions, sorting and scales there,
 * and templates store and restore them. The controls are filled on creation, the fields are read
 * at the first showing with a query, and the default template is loaded once the form is ready.
 * Fields are known by number, which is both their line in the field list and their index in the
 * column arrays. Templates reach the state through GetData and SetData, and UpdateControlStates
 * derives from it what the user may do.
 */
#include "framework/reports/on_sorgu_form.h"

#include <QDir>
#include <QScopedValueRollback>

#include "framework/controls/control_text.h"
#include "framework/controls/form_link.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/report_exection_list.h"
#include "framework/reports/report_extensions.h"
#include "framework/reports/report_library.h"
#include "framework/reports/selection_sql.h"
#include "platform/controls/standard.h"

#include "framework/reports/on_sorgu_form.form.inc"

namespace {

// Maps the template keys from FirstArrayKey on to ids of arrays in `Data`. The position counts:
// FirstArrayKey + 2 stands for array 4. Reordering would put saved values into other arrays.
constexpr int ArrayIdsOfKeys[] = {1, 3, 4, 5, 6, 7, 8, 9, 22};

constexpr int DownloadText = -5417, BranchLineText = -5208, TagText = -5015;
constexpr int ScaleCaptions[] = {-623, -1713, -1690, -199, -1691, -1714, -1692, -1699};

// Takes the text numbers without their minus sign: 1216 shows text -1216. Works for any control
// with items and an item index.
template <class Choice>
void FillChoices(Choice& choice, std::initializer_list<int> commonTexts) {
    choice.Items()->Clear();
    for (const int text : commonTexts) choice.Items()->Add(GetTextById(-text));
    choice.SetItemIndex(0);
}

// The editors and the SQL support only a few types, so every other type is treated as the nearest of them.
int EditorTypeOf(const TField& field) {
    switch (field.DataType) {
        case ftAutoInc:
        case ftLargeint: return ftInteger;
        case ftBCD:
        case ftFMTBcd: return ftFloat;
        case ftTimeStamp: return ftDateTime;
        default: return field.IsText() ? ftString : field.DataType;
    }
}

}  // namespace

// --- Setting up ---

void TOnSorguForm::DoCreate() {
    // Must run before anything below shows or hides controls, because afterwards the initial state
    // can't be told from later changes.
    for (const TComponent* component : GetComponents())
        if (const auto* control = dynamic_cast<const TControl*>(component); control && !control->Visible())
            hiddenByResource_.push_back(control);
    const bool isGeneralLine = Session().ZelvarPrg() == npProf;
    FillChoices(*AndOrRG, {1216, 1217});
    FillChoices(*NotRG, {1218, 1219});
    FillChoices(*KisitTurCombo, {1230, 1231, 1232, 1233, 1234, 1235, 1236, 1364, 4214, 6410});
    FillChoices(*SiralamaRG, {1241, 1242});
    FillChoices(*EkranYazici, {1244, 1245, 151});
    FillChoices(*LandScape, {1252, 1253});
    FillChoices(*SirketAdi, {5206, 5207});
    // FillChoices empties the list first, so optional entries are added after it. They come last
    // and don't shift the positions of the common ones.
    if (isGeneralLine) SirketAdi->Items()->Add(GetTextById(BranchLineText));
    if (IsWebDesktopStyle()) EkranYazici->Items()->Add(GetTextById(DownloadText));
    ClearValueEditors();
    ShowRestrictionEditor(false);
    ShowSortEditor(false);
    InitScaleGrid();
    // Without ReportTemplates these buttons stay hidden, which is why HelpBtn1Click can use it
    // without a check.
    for (TControl* button : {btnOku, btnSakla, HelpBtn1, btnRefresh}) button->SetVisible(ReportTemplates);
    TBasisZelForm::DoCreate();
    SetEnableDbNavigationMenu(false);
    if (IsWebDesktopStyle() && UseWebStyleOptions()) ApplyWebStylePrintOptions();
    if (isGeneralLine) RaporBtn1->SetDropDownMenu(pmReportStyle);
}

void TOnSorguForm::FormCreate(TObject*) {
    if (!Session().Ver302()) {
        tsOlcek->SetTabVisible(false);
        tbParantez->Hide();
        KisitLB->SetPopupMenu(nullptr);
    }
    imgShowPass->SetVisible(!ReadPrgParamFlag(u"GENEL"_s, u"PDFSIFREGOSTERME"_s));
}

void TOnSorguForm::FormShow(TObject*) {
    // The fields are read only once. The order of the two tests matters: as long as the query has
    // no SQL, `hasFields_` isn't set, so a later showing can still read them.
    if (stquery->SQL()->Text().trimmed().isEmpty() || std::exchange(hasFields_, true)) return;
    ReadColumns();
    ClearQueryState();
    Baslik->SetText(Caption().trimmed());
    StrSirkAdi = Session().Sirk_Adi();
    ReadSaveFolder();
    // Offered only with templates, and only for a program that isn't in the execution list
    // already.
    mniZamanlanmisGorevEkle->SetVisible(ReportTemplates &&
                                        !TReportExectionList::Instance().IsInExectionList(ZelMdlNo(), ZelPrgNo()));
    // A count of 0 still shows the page; only a negative one hides it.
    tsGecmis->SetTabVisible(KeptResultCount() >= 0);
}

void TOnSorguForm::DoShow() {
    TBasisZelForm::DoShow();
    // A run started this way needs the form but not its window, so it is moved off the screen with
    // no size.
    if (IsFromRaporCalistir()) SetBounds(-255, -255, 0, 0);
    UpdateControlStates();
}

void TOnSorguForm::DoFormReady() {
    TBasisZelForm::DoFormReady();
    // Kept for CaptionKey, so that later changes of the window's caption don't reach GetData.
    originalCaption_ = Caption().trimmed();
    // Has to come before the default template is loaded, so that these are the options of the
    // untouched form. Options that are already there are kept.
    if (ReportTemplates && InitialOptions.isEmpty()) InitialOptions = ReportTemplates->SerializeOptions(*this);
    LoadDefaultTemplate();
    UpdateControlStates();
}

void TOnSorguForm::FormActivate(TObject*) {
    Session().SetZelvar_Menu_Baslik(Caption());
    Session().SetZelvar_Program(ZelPrgNo());
}

void TOnSorguForm::FormClose(TObject*, TCloseAction& Action) { Action = caFree; }

// The name, type and source of a field are stored under the same number and must be set together.
void TOnSorguForm::AddField(int field, const QString& column, int type, TFieldSourceType source) {
    SetColumnNames(field, column);
    SetColumnDataTypes(field, type);
    SetColumnFieldSourceType(field, source);
}

// Numbers the fields: the query's columns come first, from 0, then those of the match table, and
// the tag last. The lines already in `SahaLB` must therefore follow the order of the query's
// columns.
void TOnSorguForm::ReadColumns() {
    stquery->Open();
    const QString table = stquery->TableName.trimmed();
    for (int i = 0; i < stquery->GetFieldCount(); ++i) {
        const TField& field = *stquery->Field(i);
        AddField(i, table.isEmpty() ? field.FieldName : table + u'.' + field.FieldName, EditorTypeOf(field),
                 fstStQuery);
    }
    Data.SetVal1(StQueryViewNameId, 0, table);
    Data.SetVal1(PermittedConditionId, 0, PermittedRecordsCondition());
    // If the form lists no fields, nothing is added to the list: the added lines would get the numbers of the query's
    // columns.
    const bool namesFields = SahaLB->Items()->Count() > 0;
    if (namesFields) AddMatchTableFields();
    // Add returns the position of the new line, which becomes the field's number; -1 means that
    // there is no tag field.
    const int tag = namesFields && UseTagField() ? SahaLB->Items()->Add(GetTextById(TagText)) : -1;
    Data.SetVal1(TagFieldIndexId, 0, tag);
    if (tag >= 0) {
        OrderSahaLB->Items()->Add(GetTextById(TagText));
        AddField(tag, {}, ftString, fstTag);
    }
    // Runs after all lines have been added, so that the captions of the added fields are stored
    // too.
    for (int i = 0; i < SahaLB->Items()->Count(); ++i) SetColumnNames_Log(i, (*SahaLB->Items())[i]);
    BaslikSaha->SetItems(SahaLB->Items());
}

// Adds those fields of the match table that have a caption in URTYENIALANTABLO and URTYENIALAN and
// aren't key fields.
void TOnSorguForm::AddMatchTableFields() {
    const QString table = MatchTableName();
    if (table.isEmpty()) return;
    Data.SetVal1(FieldTableMatchTableNameId, 0, table);
    const QStringList keys = MatchTableKeyFields().split(u';', Qt::SkipEmptyParts);
    for (int i = 0; i < keys.size(); ++i) SetFieldTableMatchTableKeyFields(i, keys[i]);

    // Captions by upper-case field name, so that a difference in case between the tables doesn't
    // matter.
    QHash<QString, QString> captions;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT YAT.ALANADI,YA.BASLIK FROM URTYENIALANTABLO YAT INNER JOIN URTYENIALAN YA "
                  "ON YA.TIP=YAT.TIP AND YA.ALANADI=YAT.ALANADI WHERE YAT.TABLOADI=%1",
                  table)))
        captions.insert(UpperAscii(row.Field(0)->AsString()), row.Field(1)->AsString());

    TXQuery query(nullptr);
    // The condition is never true: no rows are fetched, only the description of the fields.
    query.RecSQL(Sql(u"SELECT * FROM %1 WHERE 1=2", Raw{table}));
    for (const TField* field : query.Fields()) {
        const QString caption = captions.value(UpperAscii(field->FieldName));
        if (caption.isEmpty() || keys.contains(field->FieldName, Qt::CaseInsensitive)) continue;
        AddField(SahaLB->Items()->Add(caption), table + u'.' + field->FieldName, EditorTypeOf(*field),
                 fstFieldTableMatch);
    }
}

// Puts the user's folder for the current company into the four file name edits. Without a row it
// is empty and gets no separator; if the query fails, the program's folder is used.
void TOnSorguForm::ReadSaveFolder() {
    const TBasisClass& session = Session();
    try {
        // The company is identified by the database name on SQL Server and by the database user
        // elsewhere.
        RapSvDir = ReadText(Sql(u"SELECT DIZIN FROM %1 WHERE KULL_NO=%2 And SIRKET=%3",
                                Raw{GetCrossDBTableName(u"ZELVAR"_s, u"RAPSVDIR"_s)}, session.Zelvar_User(),
                                IsSqlServer() ? session.DataBaseName() : session.DB_UserName()))
                       .value_or(QString());
    } catch (const Exception&) {
        RapSvDir = session.Prog_Dir();
    }
    // The folder ends with a separator, so that the user can type a file name behind it.
    if (const QString folder = RapSvDir.trimmed();
        !folder.isEmpty() && !folder.endsWith(u'/') && !folder.endsWith(u'\\'))
        RapSvDir = folder + QDir::separator();
    for (TZelEdit* edit : {ExcelDosya, TextDosya, HTMLDosya, PdfDosya}) edit->SetText(RapSvDir);
}

// --- Chosen restrictions, sorting and scales ---

void TOnSorguForm::SetWhereClause_NoSheet(TXQuery& query) const { BuildWhereClauseFromArray(*query.SQL(), *this); }
void TOnSorguForm::SetOrderByClause_NoSheet(TXQuery& query) const { BuildOrderByClauseFromArray(query, *this); }

void TOnSorguForm::ClearQueryState() {
    ClearRestrictions();
    ForgetUsersRestrictions();
    ClearSorting();
    BaslikSaha->SetItemIndex(-1);
    InitScaleGrid();
}

// Row 0 holds the headings, so the first scale is in row 1. Every scale starts as 1, which leaves
// amounts unchanged.
void TOnSorguForm::InitScaleGrid() {
    ncOlcek->SetCells(0, 0, u"Sayı Türü"_s);
    ncOlcek->SetCells(1, 0, u"Ölçek"_s);
    ncOlcek->SetColWidths(0, 150);
    int row = 0;
    for (const int caption : ScaleCaptions) {
        ncOlcek->SetCells(0, ++row, GetTextById(caption));
        ncOlcek->SetCells(1, row, u"1"_s);
    }
}

// Replaces each entry by the divisor that will be used, which is 1 instead of 0.
void TOnSorguForm::NormalizeScaleGrid() {
    for (int row = 1; row < ncOlcek->RowCount(); ++row) {
        const double scale = TextToFloat(ncOlcek->Cells(1, row));
        const QString text = FormatFloatText(scale == 0 ? 1 : scale, -1);
        // Writes only cells whose text differs, because UpdateActions leads here again and again.
        if (text != ncOlcek->Cells(1, row)) ncOlcek->SetCells(1, row, text);
    }
}

// --- Controls ---

void TOnSorguForm::UpdateActions() { UpdateControlStates(); }

// Derives the state of the controls anew from the lists and the current mode, so it can be called
// at any time and as often as needed.
void TOnSorguForm::UpdateControlStates() {
    // While the form is being destroyed, some of the controls used below may be gone already.
    if (IsDestroying()) return;
    // The panel also serves as the flag for editing: SetEditing disables it while a restriction or
    // sort level is open.
    const bool idle = Button_Panel->Enabled();
    const bool complete = AreRestrictionsComplete();
    const bool hasLines = KisitLB->Items()->Count() > 0;
    const bool hasLevels = OrderLB->Items()->Count() > 0;
    RaporBtn1->SetEnabled(idle && complete && OnSorguPCont->ActivePage() != tsGecmis);
    btnOku->SetEnabled(idle && !reportUnqId_.isEmpty());
    btnSakla->SetEnabled(btnOku->Enabled() && complete);
    HelpBtn1->SetEnabled(ReportIncKeyNo > 0);
    for (TControl* control :
         std::initializer_list<TControl*>{btnRefresh, IncBtn1, SahaLB, KisitLB, Saha_L, Kisit_L, OrderSaha_L, Order_L,
                                          OrderSahaLB, OrderLB, IncBtn2, tbParBasla})
        control->SetEnabled(idle);
    for (TControl* control : {ExcBtn1, btnKisitDuzelt}) control->SetEnabled(idle && hasLines);
    for (TControl* control : {ExcBtn2, btnSiraDuzelt}) control->SetEnabled(idle && hasLevels);
    for (TControl* control : {KumDokCB, KirKaySay}) control->SetEnabled(hasLevels);

    // The last line decides which bracket may follow. After a condition, a bracket can be closed
    // if one is open, or a new one joined with AND or OR. A plain bracket can only begin the list
    // or follow another plain one.
    const int last = ParenthesisCodeAt(KisitLB->Items()->Count() - 1);
    const bool followsCondition = hasLines && !IsOpeningBracket(last);
    tbParBitir->SetEnabled(idle && followsCondition && OpenBracketCount() > 0);
    mnNotParKapat->SetEnabled(tbParBitir->Enabled());
    mnParAc->SetEnabled(!hasLines || last == PlainBracket);
    mnNotParAc->SetEnabled(last == PlainBracket);
    for (TMenuItem* item : {mnAndParAc, mnOrParAc}) item->SetEnabled(followsCondition);
    NormalizeScaleGrid();
}

// While a restriction or a sort level is being edited, the user must store or cancel it before he can do anything else.
void TOnSorguForm::SetEditing(bool editing) {
    Button_Panel->SetEnabled(!editing);
    UpdateControlStates();
}

// A page change is refused while an edit is open, since the open edit would be left behind.
void TOnSorguForm::OnSorguPContChanging(TObject*, bool& AllowChange) { AllowChange = Button_Panel->Enabled(); }
void TOnSorguForm::OnSorguPContChange(TObject*) { UpdateControlStates(); }

void TOnSorguForm::TaslakCBClick(TObject*) {
    cbSakTas->SetVisible(!reportUnqId_.isEmpty() && HasReportCommand("PrintDraftReport"));
    cbSakTas->SetEnabled(TaslakCB->Checked());
}

void TOnSorguForm::imgShowPassClick(TObject*) {
    // An empty password character shows the text, so each click switches between hidden and
    // readable.
    PdfPassWordEdit->SetPasswordChar(PdfPassWordEdit->PasswordChar().isEmpty() ? u"*"_s : QString());
}

void TOnSorguForm::KeyDown(quint16& key, TShiftState shift) {
    TBasisZelForm::KeyDown(key, shift);
    TWinControl* const control = ActiveControl();
    // Within the restriction panel F2 looks up a value for the restriction. The argument tells
    // whether the second value of a range is being edited. The key is cleared so that it isn't
    // handled again.
    if (KisitPanel->ContainsControl(control) && key == Key::F2 && !shift.ctrl && RehBtn1->Enabled()) {
        key = Key::None;
        return LookupRestrictionValue(control == Value2Edit || control == Tarih2);
    }
    const TBasGFrmDM* module = GetMainForm();
    // Elsewhere a plain F2 goes to the lookup of the main module, except in the scale grid.
    if (key != Key::F2 || shift.shift || shift.ctrl || !module || !module->OnRehber || control == ncOlcek) return;
    key = Key::None;
    // Emptied first, so that the value of an earlier lookup isn't taken for the result of this
    // one.
    ThreadLastValue.clear();
    module->OnRehber(this);
    if (dynamic_cast<TCustomEdit*>(control)) SetControlText(control, ThreadLastValue);
}

void TOnSorguForm::btnRefreshClick(TObject*) {
    // The numbers are copied before Close, because FormClose has the form freed. The link is a
    // local object and doesn't depend on it.
    TZelFormLink again;
    again.ModulNo = ZelMdlNo();
    again.ProgramNo = ZelPrgNo();
    Close();
    again.LinkExecute();
}

// --- Templates ---

Variant TOnSorguForm::GetData(int key) const {
    // The first keys stand for whole arrays of `Data`; the keys below are for single values.
    if (key >= FirstArrayKey && key <= LastArrayKey) return Data.GetArrayData(ArrayIdsOfKeys[key - FirstArrayKey]);
    switch (key) {
        case ReportKey: return u"3.0_"_s + reportUnqId_;
        case ScalesKey: {
            QString lines;
            // One line per scale, without the heading row. SetData reads the lines back in the
            // same order.
            for (int row = 1; row < ncOlcek->RowCount(); ++row) lines += ncOlcek->Cells(1, row) + u"\r\n"_s;
            return lines;
        }
        case TemplateRowKey: return ReportIncKeyNo;
        case CaptionKey: return originalCaption_;
        case ReadsDefaultKey: return int(readsDefaultTemplate_);
        case TemplateKey: return templateToRead_;
        default: return TBasisZelForm::GetData(key);
    }
}

// Counterpart of GetData. Apart from what the base class does, only the arrays, the scales,
// TemplateRowKey and TemplateKey can be set; the other values are for reading.
void TOnSorguForm::SetData(int key, const Variant& value) {
    TBasisZelForm::SetData(key, value);
    if (key >= FirstArrayKey && key <= LastArrayKey) {
        Data.SetArrayData(ArrayIdsOfKeys[key - FirstArrayKey], value.ToBytes());
        // These marks belong to the contents just replaced, so they are cleared with every array
        // that is loaded.
        Data.ClearArray(AddedByUserId);
    }
    if (key == TemplateRowKey) ReportIncKeyNo = int(value.ToInt());
    if (key == TemplateKey) templateToRead_ = int(value.ToInt());
    if (key != ScalesKey) return;
    TStringList lines;
    lines.SetText(value.ToText());
    for (int i = 0; i < std::min(lines.Count(), ncOlcek->RowCount() - 1); ++i) ncOlcek->SetCells(1, i + 1, lines[i]);
}

QString TOnSorguForm::GetComponentDisplayName(const TComponent& component) const {
    const QString name = TBasisZelForm::GetComponentDisplayName(component);
    // The form's own name gets the report's id, because different reports can use the same form.
    return &component == this ? name + u'_' + reportUnqId_ : name;
}

// Rebuilds both lists from the arrays, for example after a template has changed them.
void TOnSorguForm::ShowQueryState() {
    const auto isUsed = [this](int row) { return GetParantezler(row) != NoBracket || GetSelectInfo(row) != NoField; };
    // Drops unused rows at the end only. If rows 0, 1 and 3 are used, four lines are shown, so
    // that line n still stands for row n.
    int count = RestrictionCount;
    while (count > 0 && !isUsed(count - 1)) --count;
    QStringList lines;
    for (int row = 0; row < count; ++row)
        lines.append(GetParantezler(row) == NoBracket ? GetColumnNames_Log(GetSelectInfo(row))
                                                      : CaptionOfBracket(GetParantezler(row)));
    KisitLB->Clear();
    KisitLB->Items()->Append(lines);
    OrderLB->Clear();
    // Sort levels have no gaps: the first one without a field ends the list.
    for (int level = 0; level < SortLevelCount && GetBreakInfo(level) != NoField; ++level)
        OrderLB->Items()->Add(GetColumnNames_Log(GetBreakInfo(level)));
    UpdateControlStates();
}

void TOnSorguForm::btnOkuClick(TObject* Sender) {
    if (!ReportTemplates) return;
    // Serves both buttons: only `btnSakla` saves, and any other sender reads a template.
    if (Sender != btnSakla) return ReportTemplates->Read(*this);
    // Aborts when the user cancels, because some reports run as soon as their template is saved.
    if (!ReportTemplates->Save(*this)) Abort();
    UpdateControlStates();
}

bool TOnSorguForm::IsHiddenByResource(const TControl& control) const {
    return std::ranges::count(hiddenByResource_, &control) > 0;
}

void TOnSorguForm::WndProc(TMessage& message) {
    TBasisZelForm::WndProc(message);
    // Lets a message start the reading of a template as if the button had been clicked.
    if (message.Msg == WMRunOku && message.WParam == RunOkuCode) btnOku->Click();
    if (message.Msg == WMGETONSORGUKISITINFO && ReportTemplates)
        ReportTemplates->ListDates(*this, qint32(message.WParam));
}

void TOnSorguForm::AfterLinkExecute(const LinkValues& Values) {
    TBasisZelForm::AfterLinkExecute(Values);
    for (const auto& [name, value] : Values) {
        if (!SameName(name, u"XHizliErisimTaslakID")) continue;
        // The template's number applies only during this read; the old value returns afterwards,
        // even if an exception is raised.
        const QScopedValueRollback reading(templateToRead_, int(TextToIntStrict(value.trimmed())));
        // Calls the handler directly, so it runs whether or not the button is enabled at the
        // moment.
        btnOku->OnClick(btnOku);
    }
}

// Unlike AfterLinkExecute, this leaves the number in `templateToRead_` after the read.
void TOnSorguForm::TaslakIDForRaporCalistir(int pTaslakId) {
    templateToRead_ = pTaslakId;
    btnOku->OnClick(btnOku);
}

void TOnSorguForm::LoadDefaultTemplate() {
    if (!ReportTemplates || !ReportTemplates->HasDefault(*this)) return;
    // While the template is read, GetData reports 1 for ReadsDefaultKey, which tells this read
    // from one the user asked for.
    const QScopedValueRollback reading(readsDefaultTemplate_, true);
    btnOku->OnClick(btnOku);
}

void TOnSorguForm::HelpBtn1Click(TObject*) { ReportTemplates->ShowInformation(*this); }
void TOnSorguForm::mniZamanlanmisGorevEkleClick(TObject*) { ReportTemplates->Schedule(*this); }

void TOnSorguForm::tsGecmisShow(TObject*) {
    // The page is filled when it is shown, so the history isn't read for users who never open it.
    if (SavedResults) SavedResults->ShowHistory(*this, *tsGecmis);
}

#include "moc_on_sorgu_form.cpp"
