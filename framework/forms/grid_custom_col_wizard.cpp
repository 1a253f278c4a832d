#include "framework/forms/grid_custom_col_wizard.h"

#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/forms/sube_isletme.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_label.h"
#include "framework/data/session_branch.h"
#include "framework/data/xquery.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/controls/standard.h"
#include "platform/data/data_source.h"
#include "platform/data_controls/db_memo.h"

#include "framework/forms/grid_custom_col_wizard.form.inc"

[[maybe_unused]] static const auto offeredToGrids = TGridColumnExtManager::OpenWizard =
    &TGridCustomColWizard::ShowWizard;

namespace {

constexpr int UsualWidth = 50;
constexpr int HoldingUnit = 0;  // the business unit that stands for the whole group

QString CommonText(int number) {
    constexpr int commonTexts = 255;
    return GetTextById(number, commonTexts);
}

void Require(bool isFilled, TWinControl& editor) {
    if (isFilled) return;
    if (editor.CanFocus()) editor.SetFocus();
    Abort();
}

}  // namespace

TGridCustomColWizard::TGridCustomColWizard(TComponent* AOwner, const TControl* AGridControl, QString AGridOrjinalQuery)
    : TZelForm(AOwner),
      gridControl_(AGridControl),
      fGridOrjinalQuery(std::move(AGridOrjinalQuery)),
      fGridControlName(TGridColumnExtManager::CreateGridUniqName(AGridControl)) {}

TGridCustomColWizard* TGridCustomColWizard::AlterCreate(TComponent* AOwner, const TControl* AGridControl,
                                                        const QString& AGridOrjinalQuery) {
    return CreateComponent<TGridCustomColWizard>(AOwner, AGridControl, AGridOrjinalQuery);
}

void TGridCustomColWizard::ShowWizard(TComponent* AOwner, const QString& AGridOrjinalQuery,
                                      const TControl* AGridControl) {
    const std::unique_ptr<TGridCustomColWizard> wizard(AlterCreate(AOwner, AGridControl, AGridOrjinalQuery));
    wizard->ShowModal();
}

// --- Opening ---

void TGridCustomColWizard::FormCreate(TObject*) {
    ShowTexts();
    OfferNumberKinds();
    SetUpBranchPanel();
    XgGridCustomCol->SetCustomColumnsEnabled(false);
    XgGridCustomCol->OnWriteData = {this, &TGridCustomColWizard::ShowNumberKindOfRow};
    XgGridCustomCol->OnAfterScrollAfterSelect = [this](TObject*) {
        for (int record = 0; record < XgGridCustomCol->RowCount(); ++record) ShowNumberKindOfRow(record);
    };

    XqGridCustomCol->SQL()->Add(u"SELECT * FROM GRIDCUSTOMCOLUMN"_s);
    XqGridCustomCol->SQL()->Add(u"WHERE CONTROLNAME="_s + QuotedSQLStr(fGridControlName));
    XgGridCustomCol->SetSQL(XqGridCustomCol->SQL());
    XqGridCustomCol->Open();
    ConnectNavigator();
}

void TGridCustomColWizard::FormShow(TObject*) {
    ConnectNavigator();
    ZelFormFocus(edCaption);
}

void TGridCustomColWizard::ShowTexts() {
    SetCaption(CommonText(7132));
    GroupBox1->SetCaption(CommonText(7131));
    edCaption_L->SetCaption(CommonText(7133));
    edWitdh_L->SetCaption(CommonText(7134));
    edFieldName_L->SetCaption(CommonText(6757));
    cbZds_L->SetCaption(CommonText(2151));
    const QStringList titles{
        QString(),          CommonText(6105),    CommonText(783), edFieldName_L->Caption(), edCaption_L->Caption(),
        cbZds_L->Caption(), edWitdh_L->Caption()};
    for (int i = 0; i < titles.size(); ++i) XgGridCustomCol->StrColumns()->Item(i)->SetTitle(titles[i]);
    memoTemplate->SetText(CommonText(7135) + u"\r\nSELECT CUSTOMFIELD FROM TABLENAME WHERE TABLENAME.FIELD="_s +
                          CommonText(7131) + u".FIELD"_s);
    MemoGridQuery->SetText(fGridOrjinalQuery);
}

void TGridCustomColWizard::OfferNumberKinds() {
    for (int kind = zdstNone; kind <= zdstDovFiyat; ++kind) {
        cbZds->Items()->Add(GetZDSTypeText(kind));
        cbZds->Values()->Add(QString::number(kind));
    }
    cbZds->SetItemIndex(0);
}

void TGridCustomColWizard::SetUpBranchPanel() {
    const SessionBranch branch = SessionBranch::Read();
    SubeIsl->Sube_Kodu = qint16(branch.Code);
    SubeIsl->Isletme_Kodu = qint16(branch.BusinessUnit);
    SubeIsl->Holdingmi = branch.BusinessUnit == HoldingUnit;
    SubeIsl->Merkezmi = branch.IsHeadOffice;
    SubeIsl->IsletmeKodu()->SetText(QString::number(SubeIsl->Isletme_Kodu));
    SubeIsl->IsletmeRehberiAyarla();
    SubeIsl->SubeRehberiAyarla();
    SubeIsl->SubeHaricLbl()->SetVisible(false);
    SubeIsl->Entegre = IsProductId2();
    XqGridCustomCol->AfterOpen = [this](TObject*) {
        if (!SubeIsl->Entegre) SubeIsl->AfterOpen();
    };
    if (SubeIsl->Entegre) SubeIsl->SetVisible(false);
}

void TGridCustomColWizard::ConnectNavigator() {
    TBasGFrmDM* const module = GetMainForm();
    if (!module) return;
    module->SetDS(dsGridCustomCol);
    module->ZelButonSet();
}

// The table stores only the number of the kind, so its name is added here.
void TGridCustomColWizard::ShowNumberKindOfRow(int record) {
    TZelvarGrid2& grid = *XgGridCustomCol;
    const int kind = grid.Cells(grid.ColumnIndexByFieldName(u"ZDS"_s), record).toInt();
    grid.SetCells(grid.ColumnIndexByFieldName(u"ZDS_DESC"_s), record, GetZDSTypeText(kind));
}

// --- Editing ---

TField& TGridCustomColWizard::Column(QStringView name) const { return *XqGridCustomCol->FieldByName(name); }

void TGridCustomColWizard::dsGridCustomColStateChange(TObject*) {
    if (TBasGFrmDM* const module = GetMainForm()) module->ZelButonSet();
}

void TGridCustomColWizard::dsGridCustomColDataChange(TObject*, TField* Field) {
    if (!Field && XqGridCustomCol->Active()) SubeIsl->AfterDataChange();
}

void TGridCustomColWizard::XqGridCustomColAfterInsert(TObject*) {
    Column(u"COLUMNWIDTH").SetAsInteger(UsualWidth);
    Column(u"ZDS").SetAsInteger(zdstNone);
    SubeIsl->AfterInsert(*XqGridCustomCol);
}

// If the user cancels a new row, the query may still be in an empty new row, which needs its initial values.
void TGridCustomColWizard::XqGridCustomColAfterCancel(TObject* Sender) {
    if (XqGridCustomCol->State() == TDataSetState::Insert) XqGridCustomColAfterInsert(Sender);
}

void TGridCustomColWizard::memoSQLColumnExit(TObject*) { GolgeText->SetFocus(); }

void TGridCustomColWizard::GolgeTextEnter(TObject*) {
    edCaption->SetFocus();
    XqGridCustomCol->Post();
}

void TGridCustomColWizard::XqGridCustomColBeforePost(TObject*) {
    Require(!Column(u"COLUMNCAPTION").AsString().trimmed().isEmpty(), *edCaption);
    Require(!Column(u"FIELDNAME").AsString().trimmed().isEmpty(), *edFieldName);
    Require(Column(u"COLUMNWIDTH").AsInteger() > 0, *edWitdh);

    const auto* const form = gridControl_ ? qobject_cast<TBasisZelForm*>(gridControl_->ParentForm()) : nullptr;
    Column(u"MODUL_NO").SetAsInteger(form ? form->ZelMdlNo() : -1);
    Column(u"PROGRAM_NO").SetAsInteger(form ? form->ZelPrgNo() : -1);
    Column(u"COLUMNQUERY").SetAsString(memoSQLColumn->Text());
    Column(u"CONTROLNAME").SetAsString(fGridControlName);
    if (!ValidateColumn()) Abort();
}

TGridColumnExt TGridCustomColWizard::EditedColumn() const {
    TGridColumnExt column = TGridColumnExt::FromRow(*XqGridCustomCol);
    if (XqGridCustomCol->State() == TDataSetState::Insert) column.Inckeyno = -1;
    return column;
}

bool TGridCustomColWizard::ValidateColumn() const {
    std::optional<QString> refusal;
    TGridColumnExtManager manager(gridControl_);
    manager.OnCustomColumnsException = [&](TGridColumnExtManager&, const Exception& error) {
        refusal = error.Message();
    };
    manager.OnBeforeValidateSQL = [](QString& statement) {
        ShowMessageBox(CommonText(7151) + u"\r\n\r\n"_s + statement, InformationMessage);
    };
    manager.FillGridExtColumns();
    // A column of another branch was not read with the others, but must be checked, too.
    const TGridColumnExt edited = EditedColumn();
    if (TGridColumnExt* const stored = manager.GridColumnExtList.FindbyInckeyno(edited.Inckeyno))
        *stored = edited;
    else
        manager.GridColumnExtList.Add(edited);
    manager.UpdateSQLText(fGridOrjinalQuery);
    if (refusal) ShowMessageBox(*refusal, ErrorMessage);
    return !refusal;
}

#include "moc_grid_custom_col_wizard.cpp"
