#pragma once

#include "framework/data/user_rights.h"
#include "module/pension/frm_bem_katilim.form.h"
#include "module/pension/participations.h"
#include "module/shell/table_editor_form.h"

// Program 263: which employees take part in the private pension, since when and with how much. Typing an employee's
// number shows his open period; his number and a start date show any other period.
class TfrmBEMKatilim : public TTableEditorForm, public TfrmBEMKatilimComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void DSBemKatilimDataChange(TObject* Sender, TField* Field);
    void QBemKatilimAfterInsert(TObject* Sender);
    void QBemKatilimBeforePost(TObject* Sender);
    void SicilNoExit(TObject* Sender);
    void NRSicilNoClick(TObject* Sender);
    void sigortasirketiExit(TObject* Sender);
    void NRsigortasirketiClick(TObject* Sender);
    void CollectionMonthExit(TObject* Sender);

    // defined in frm_bem_katilim_commands.cpp
    void btnTopluIslemlerClick(TObject* Sender);
    void btnOnlineClick(TObject* Sender);
    void opluKatlmcEkle1Click(TObject* Sender);
    void opluKatlmcSil1Click(TObject* Sender);
    void opluKatlmcSistemdenkar1Click(TObject* Sender);
    void opluKatkPayDeiiklii1Click(TObject* Sender);
    void DnemselKatkPaylarnOlutur1Click(TObject* Sender);
    void ahsilatDosyasOlutur1Click(TObject* Sender);
    void DurumSorgulamaDosyasOlutur1Click(TObject* Sender);

private:
    bool HasUnsavedInput() override;
    Participation Shown() const;
    void ShowEmployee();
    void SetCollectionMonth(QStringView date, QStringView year, QStringView month);
    void SetStatusByEndDate();
    void CheckEmployee(const PensionScheme& scheme);
    void CheckPeriod();
    void CheckPensionCompany();
    void CheckMonth(TDBNEdit& month);

    void BeginBulkChange(UserOperation operation);
    QStringList PickParticipants(const QString& caption, int width);
    void EndBulkChange(const std::vector<SkippedEmployee>& skipped = {}, const QString& caption = {});
};
