#include "framework/forms/sube_isletme.h"

#include "framework/foundation/sql_text.h"
#include "framework/controls/control_text.h"
#include "framework/controls/db_number.h"
#include "framework/controls/rehber_btn.h"
#include "framework/forms/sube_kisit.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_label.h"
#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "platform/controls/edit.h"
#include "platform/controls/font.h"
#include "platform/runtime/string_list.h"

namespace {

const ClassRegistration<TSubeIsletme> registration;

constexpr int CommonCode = -1;

QString PanelText(int number) {
    constexpr int textsOfTheSuite = 100;
    return GetTextById(number, textsOfTheSuite);
}

QString CommonTitle() {
    constexpr int title = 1404, commonTexts = 255;
    return GetTextById(title, commonTexts);
}

// Returns a column of the first row that the statement finds, or nothing if it finds no row.
std::optional<QString> Find(const QString& statement, QStringView column = {}) {
    TXQuery query(nullptr);
    if (!query.RecSQL(TXQuery::SQLWithNoLock(statement))) return {};
    return column.isEmpty() ? QString() : query.FieldByName(column)->AsString();
}

// Returns a condition such as "COLUMN IN (1,2)" with the codes that the statement finds. If it finds none, the
// condition admits no row.
QString BuildInCondition(const QString& statement, const QString& column) {
    QStringList codes;
    TXQuery query(nullptr);
    for (query.RecSQL(TXQuery::SQLWithNoLock(statement)); !query.Eof(); query.Next())
        codes.append(query.FieldByName(column)->AsString());
    return u"%1 IN (%2)"_s.arg(column, codes.isEmpty() ? u"NULL"_s : codes.join(u','));
}

void ShowOwnCode(TDBNumber& edit, int code) {
    if (!edit.Field()) edit.SetText(QString::number(code));
}

}  // namespace

void TSubeIsletme::CodeGroup::SetEnabled(bool enabled) {
    for (TControl* control : std::initializer_list<TControl*>{code, lookup, label, shareButton})
        control->SetEnabled(enabled);
}

TSubeIsletme::TSubeIsletme(TComponent* owner)
    : TPanel(owner),
      unit_(AddGroup(u"Isletme"_s, 1808)),
      branch_(AddGroup(u"Sube"_s, 1809)),
      exclusions_(new TZelLabel(this)) {
    SetLayout(TLayout::rows);
    unit_.code->OnChange = [this](TObject*) { ShowBusinessUnit(); };
    unit_.code->OnEnter = [this](TObject*) { unit_.textOnEnter = unit_.code->Text(); };
    unit_.code->OnExit = [this](TObject*) { BusinessUnitExit(); };
    unit_.lookup->OnClick = [this](TObject*) { PickBusinessUnit(); };
    unit_.shareButton->OnClick = [this](TObject*) { ShareWithAllBusinessUnits(); };
    branch_.code->OnEnter = [this](TObject*) { branch_.textOnEnter = branch_.code->Text(); };
    branch_.code->OnExit = [this](TObject*) { BranchExit(); };
    branch_.lookup->OnClick = [this](TObject*) { PickBranch(); };
    branch_.shareButton->OnClick = [this](TObject*) { ShareWithAllBranches(); };

    exclusions_->SetParent(this);
    exclusions_->SetName(u"SubeHaric_L"_s);
    exclusions_->SetCaption(PanelText(2021));
    exclusions_->SetCursor(crHandPoint);
    exclusions_->Font()->SetUnderline(true);
    exclusions_->OnClick = [this](TObject*) { ShowExclusionForm(); };
}

TSubeIsletme::CodeGroup TSubeIsletme::AddGroup(const QString& name, int caption) {
    const auto add = [this]<class Control>(Control* control, bool beside) {
        control->SetBeside(beside);
        control->SetParent(this);
        return control;
    };
    CodeGroup group{};
    group.label = add(new TZelLabel(this), false);
    group.label->SetName(name + u"_L"_s);
    group.label->SetCaption(PanelText(caption));
    group.code = add(new TDBNumber(this), false);
    group.code->SetName(name);
    group.code->SetMaxLength(6);
    group.lookup = add(new TRehberBtn(this), true);
    group.lookup->LoadLookUpIcon();
    group.title = add(new TEdit(this), true);
    group.title->SetEnabled(false);
    group.title->SetWidth(220);
    group.shareButton = add(new TZelBitButton(this), true);
    group.shareButton->SetZelButtonType(zbtnSelectAll);
    group.shareButton->Hint = CommonTitle();
    group.shareButton->ShowHint = true;
    return group;
}

TDataSource* TSubeIsletme::DataSource() const { return unit_.code->DataSource(); }
void TSubeIsletme::SetDataSource(TDataSource* source) { Bind(source); }
QString TSubeIsletme::DataFieldIsletme() const { return unit_.code->DataField(); }
void TSubeIsletme::SetDataFieldIsletme(const QString& name) { unit_.code->SetDataField(name); }
QString TSubeIsletme::DataFieldSube() const { return branch_.code->DataField(); }
void TSubeIsletme::SetDataFieldSube(const QString& name) { branch_.code->SetDataField(name); }

// --- Binding the codes to a query ---

void TSubeIsletme::Bind(TDataSource* source) {
    unit_.code->SetDataSource(source);
    branch_.code->SetDataSource(source);
}

void TSubeIsletme::Notification(TComponent* component, Operation operation) {
    TPanel::Notification(component, operation);
    if (operation == Operation::Remove && component == source_) source_ = nullptr;
}

void TSubeIsletme::SetEditStates(bool businessUnit, bool branch) {
    unit_.SetEnabled(businessUnit && Holdingmi);
    branch_.SetEnabled(branch && IsHeadOffice());
    UpdateBinding(false);
}

void TSubeIsletme::UpdateBinding(bool opening) {
    if (source_) {
        const TDataSet* records = source_->DataSet();
        if (records && records->FindField(DataFieldIsletme()) && records->FindField(DataFieldSube())) {
            Bind(source_);
            SetVisible(true);
        }
    } else if (!opening) {
        source_ = branch_.code->DataSource();
        FreeNotification(source_);
        Bind(nullptr);
        SetVisible(false);
    }
    const bool hasRecord = source_ && source_->State() != TDataSetState::Inactive;
    const bool canExclude = IsHeadOffice() && hasRecord && branch_.code->AsInteger() == CommonCode;
    exclusions_->SetEnabled(canExclude);
    exclusions_->Font()->SetColor(canExclude ? clBlue : clGrayText);
}

// --- Business units and branches to choose from ---

void TSubeIsletme::IsletmeRehberiAyarla() {
    const QString own = Holdingmi ? QString() : Sql(u"ISLETME_KODU = %1 AND ", Isletme_Kodu);
    SetEditStates(Holdingmi, true);
    if (!Holdingmi) ShowOwnCode(*unit_.code, Isletme_Kodu);
    unitsSeen_ =
        BuildInCondition(Sql(u"SELECT * FROM TBLISLETMELER WHERE %1AKTIF = 'E'", Raw(own)), u"ISLETME_KODU"_s) +
        u" AND ISLETME_KODU > -1"_s;
    unit_.lookup->LURestriction = unitsSeen_;
}

void TSubeIsletme::SubeRehberiAyarla() {
    const QString ofUnit = Sql(u"ISLETME_KODU = %1", unit_.code->AsInteger());
    QString statement = u"SELECT * FROM TBLSUBELER WHERE "_s;
    if (!Holdingmi) statement += (Merkezmi ? ofUnit : Sql(u"SUBE_KODU = %1", Sube_Kodu)) + u" AND "_s;
    statement += u"AKTIF = 'E'"_s;
    if (!unit_.code->Text().isEmpty()) statement += u" AND "_s + ofUnit;
    SetEditStates(Holdingmi, IsHeadOffice());
    if (!IsHeadOffice()) ShowOwnCode(*branch_.code, Sube_Kodu);
    branchesSeen_ = BuildInCondition(statement, u"SUBE_KODU"_s) + u" AND SUBE_KODU <> -1"_s;
    branch_.lookup->LURestriction = branchesSeen_;
}

void TSubeIsletme::PickBusinessUnit() {
    IsletmeRehberiAyarla();
    unit_.code->SetFocus();
    ThreadLastValue.clear();
    ShowLookup({.table = u"TBLISLETMELER"_s,
                .columns = {{u"ISLETME_KODU"_s, PanelText(1845), ftSmallint}, {u"ADI"_s, PanelText(1849), ftString}},
                .title = PanelText(1831),
                .restriction = unitsSeen_});
    if (!ThreadLastValue.isEmpty()) SetControlText(unit_.code, QString::number(TextToInt(ThreadLastValue)));
}

void TSubeIsletme::PickBranch() {
    SubeRehberiAyarla();
    branch_.code->SetFocus();
    ThreadLastValue.clear();
    ShowLookup({.table = u"TBLSUBELER"_s,
                .columns = {{u"SUBE_KODU"_s, PanelText(1753), ftSmallint}, {u"UNVAN"_s, PanelText(1721), ftString}},
                .title = PanelText(1051),
                .restriction = branchesSeen_});
    if (!ThreadLastValue.isEmpty()) SetControlText(branch_.code, QString::number(TextToInt(ThreadLastValue)));
}

// --- Codes of a record ---

void TSubeIsletme::AfterInsert(TXQuery& MainFormQ) {
    if (!Visible()) return;
    const bool isShared = IsHeadOffice() && ReadPrgParamFlag(u"GENEL"_s, u"ISLETMEDESUBEDEORTAK"_s);
    MainFormQ.FieldByName(DataFieldIsletme())->SetAsInteger(isShared && Holdingmi ? CommonCode : Isletme_Kodu);
    MainFormQ.FieldByName(DataFieldSube())->SetAsInteger(isShared ? CommonCode : Sube_Kodu);
    if (Entegre) IntegratedSetup();
}

void TSubeIsletme::IntegratedSetup() {
    unit_.SetEnabled(false);
    branch_.SetEnabled(IsHeadOffice());
    SetCode(unit_, Isletme_Kodu);
    SetCode(branch_, CommonCode);
    branch_.title->SetText(CommonTitle());
    unit_.title->SetText(
        Find(Sql(u"SELECT * FROM TBLISLETMELER WHERE ISLETME_KODU = %1", Isletme_Kodu), u"ADI").value_or(QString()));
}

void TSubeIsletme::AfterDataChange() {
    if (!Visible()) return;
    SetEditStates(true, ShowBusinessUnit());
    ShowBranch();
}

int TSubeIsletme::BeforePost(const TXQuery& MainFormQ) const {
    if (!Visible()) return 0;
    const auto code = [&](const QString& field) { return MainFormQ.FieldByName(field)->AsInteger(); };
    const QString unit = u"SELECT * FROM TBLISLETMELER WHERE ISLETME_KODU = %1 AND AKTIF = 'E'"_s;
    const QString branch = u"SELECT * FROM TBLSUBELER WHERE SUBE_KODU = %1 AND ISLETME_KODU =%2 AND AKTIF = 'E'"_s;
    if (!Find(unit.arg(code(DataFieldIsletme())))) return 1;
    if (branch_.code->AsInteger() == CommonCode) return 0;
    return Find(branch.arg(code(DataFieldSube())).arg(unit_.code->AsInteger())) ? 0 : 2;
}

void TSubeIsletme::SetCode(const CodeGroup& group, int code) {
    TField* const field = group.code->Field();
    if (!field) return;
    if (field->DataSet()->State() == TDataSetState::Browse) field->DataSet()->Edit();
    field->SetAsInteger(code);
}

// --- Names beside the codes ---

bool TSubeIsletme::ShowBusinessUnit() {
    const int code = unit_.code->AsInteger();
    if (unit_.code->Text().isEmpty() || code == CommonCode) {
        unit_.title->Clear();
        return false;
    }
    const auto title =
        Find(Sql(u"SELECT * FROM TBLISLETMELER WHERE ISLETME_KODU = %1 AND ISLETME_KODU <> -1 AND AKTIF = 'E'", code),
             u"ADI");
    unit_.title->SetText(title.value_or(CommonTitle()));
    if (!title) branch_.title->SetText(CommonTitle());
    return title.has_value();
}

bool TSubeIsletme::ShowBranch() {
    const int code = branch_.code->AsInteger();
    if (branch_.code->Text().isEmpty() || code == CommonCode) {
        branch_.title->Clear();
        return false;
    }
    const auto title = Find(
        Sql(u"SELECT * FROM TBLSUBELER WHERE SUBE_KODU = %1 AND ISLETME_KODU = %2 AND SUBE_KODU <> -1 AND AKTIF = 'E'",
            code, unit_.code->AsInteger()),
        u"UNVAN");
    branch_.title->SetText(title.value_or(CommonTitle()));
    return title.has_value();
}

// Only the button can share a record with all business units. So the user cannot leave the edit after typing -1, but he
// can if he changed nothing.
void TSubeIsletme::BusinessUnitExit() {
    if (unit_.code->Text() == unit_.textOnEnter) return;
    const bool isFound = ShowBusinessUnit();
    if (unit_.code->AsInteger() == CommonCode) return unit_.code->SetFocus();
    if (!isFound) {
        SetCode(branch_, CommonCode);
        branch_.title->SetText(CommonTitle());
    }
    SetEditStates(true, isFound);
}

void TSubeIsletme::BranchExit() {
    if (branch_.code->Text() == branch_.textOnEnter) return;
    ShowBranch();
    if (branch_.code->AsInteger() == CommonCode) return branch_.code->SetFocus();
    UpdateBinding(false);
}

void TSubeIsletme::ShareWithAllBranches() {
    SetCode(branch_, CommonCode);
    branch_.title->SetText(CommonTitle());
    UpdateBinding(false);
}

void TSubeIsletme::ShareWithAllBusinessUnits() {
    SetCode(unit_, CommonCode);
    ShareWithAllBranches();
    unit_.title->SetText(CommonTitle());
    SetEditStates(true, false);
}

// --- Excluded branches ---

void TSubeIsletme::ShowExclusionForm() {
    const auto* records = source_ ? dynamic_cast<const TXQuery*>(source_->DataSet()) : nullptr;
    if (!records || records->MasterFields()->Count() == 0) return;
    const QString code = records->FieldByName((*records->MasterFields())[0])->AsString().trimmed();
    const std::unique_ptr<TfrmSubeKisit> form(
        TfrmSubeKisit::AlterCreate(this, code, records->TableName, Holdingmi ? TfrmSubeKisit::AllUnits : Isletme_Kodu));
    if (form->ShowModal() == mrOk) form->Save();
}

#include "moc_sube_isletme.cpp"
