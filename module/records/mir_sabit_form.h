#pragma once

#include <set>

#include "framework/foundation/lookups.h"
#include "module/engine/lines/changed_month.h"
#include "module/records/mir_sabit_form.form.h"
#include "module/shell/pchild_form.h"
#include "platform/data/dataset.h"

class TMirGFormDM;

// Program 22: hires employees and keeps their cards. One save stores the card, the current employee month, the
// employment details and, for a new employee, his first employment and his payroll lines: all or nothing.
class TMirSabitForm : public TPFormChild, public TMirSabitFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    // --- mir_sabit_form.cpp: the form and its way from employee to employee ---
    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void MirSabit_DSStateChange(TObject* Sender);
    void MirSabit_DSDataChange(TObject* Sender, TField* Field);
    void sicil_noExit(TObject* Sender);
    void Sicil_No_RehberBtnClick(TObject* Sender);
    void MirSabit_GridLeadsToRecord(bool& leads);
    void MirSabit_GridDblClick(TObject* Sender);
    void sayfalamaChanging(TObject* Sender, bool& AllowChange);
    void sayfalamaChange(TObject* Sender);
    void GolgeEnter(TObject* Sender);
    void PC_CocukExit(TObject* Sender);
    void golge_textEnter(TObject* Sender);

    // --- mir_sabit_form_month.cpp: the employee month beside the card ---
    // Shows and enables the fields of the employee month, or those of the card for an employee who left before it.
    void sicil_aylik_alanlari(bool monthly);
    void sicil_aylikAfterInsert(TObject* Sender);
    void sicil_aylikBeforePost(TObject* Sender);
    void sicil_aylik_dsStateChange(TObject* Sender);
    void sicil_aylik_dsDataChange(TObject* Sender, TField* Field);
    void Law6322Click(TObject* Sender);
    void btnK6111BilgiClick(TObject* Sender);
    void hesap_koduExit(TObject* Sender);
    void hesap_kodu_rehberClick(TObject* Sender);

    // --- mir_sabit_form_details.cpp: employment details ---
    void DetailChange(TObject* Sender);
    void cmbIstihdam2Change(TObject* Sender);
    void QuotaClick(TObject* Sender);
    void Sicil_MemoChange(TObject* Sender);

    // --- mir_sabit_form_remissions.cpp ---
    void RemissionClick(TObject* Sender);

    // --- mir_sabit_form_identity.cpp ---
    void MernisnoExit(TObject* Sender);
    void dog_tarihExit(TObject* Sender);
    void yabanci_kimlik_noExit(TObject* Sender);
    void rbOzlukIdClick(TObject* Sender);
    void neOzlukIdExit(TObject* Sender);

    // --- mir_sabit_form_codes.cpp ---
    void MESLEGIExit(TObject* Sender);
    void sendikaExit(TObject* Sender);
    void detay_kodExit(TObject* Sender);
    void carimuhkoduExit(TObject* Sender);
    void MuhrefkodExit(TObject* Sender);
    void ProjekoduExit(TObject* Sender);
    void carimuhkodu_rehber_btnClick(TObject* Sender);
    void MuhrefkodRehberClick(TObject* Sender);
    void ProjeRehClick(TObject* Sender);

    // --- mir_sabit_form_commands.cpp ---
    void btnEkIslemClick(TObject* Sender);
    void sicilekislemPopup(TObject* Sender);
    void KazanYardmSabitleme1Click(TObject* Sender);
    void Personeltenklemi1Click(TObject* Sender);
    void SonSicilNoyagit1Click(TObject* Sender);
    void BalayanlarnSonuncusu1Click(TObject* Sender);
    void OnlineSgkBildirgeClick(TObject* Sender);
    void OnlineSgkCikisBildirgeClick(TObject* Sender);

    // --- mir_sabit_form_save.cpp ---
    void MirSabitQBeforeInsert(TObject* Sender);
    void MirSabitQAfterInsert(TObject* Sender);
    void MirSabitQBeforePost(TObject* Sender);
    void MirSabitQAfterPost(TObject* Sender);
    void MirSabitQAfterCancel(TObject* Sender);
    void MirSabitQBeforeDelete(TObject* Sender);
    void MirSabitQAfterDelete(TObject* Sender);

    bool HasUnsavedInput() override;
    std::optional<PrintDesign> BasimListesi() const override;
    void WndProc(TMessage& message) override;

protected:
    void UpdateActions() override;

private:
    TMirGFormDM& Module() const;
    TXQuery& Sirket() const;
    int Yil() const;
    int Ay() const;
    TDateTime FirstDay() const;
    QString OfMonth() const;
    QString SicilNo() const;
    std::vector<Variant> MonthKey() const;
    bool IsHiring() const;
    bool HasLeftBefore() const;
    bool MayLeaveRecord();
    void MarkCardAsChanged();
    void FocusNumber();
    void ShowFirstPage();
    void SetItems();
    void FillAddressLists();

    static void KeepPasswordSecret(TXQuery& row);
    void ShowEmployee();
    void ShowMonth();
    void ShowEmployeeOnPages();
    void ShowCodeNames();
    void BeginMonthRow();
    void ShowPastMonth();
    void RememberCodeAndEntry();
    std::array<TCheckBox*, 3> Law6322Boxes() const;
    void ReadLaw6322();
    void ShowPhoto();
    QString CheckExemptChildren() const;
    bool ReadWageCode(const QString& code);
    void CheckWageCode();
    void ConfirmLossOfLines() const;
    bool EditsEmployeeMonth() const { return isMonthly_ && !isPastMonth_; }

    void ReadDetails();
    void ResetDetails();
    void WriteDetails();
    QStringList DetailAssignments() const;
    void EnablePartTimeDays();
    void EnableQuota();

    QString ActiveTwin(const QString& name) const;
    void SetRemissionCaptions();
    void ShowRemissions();

    void CheckIdentity();
    void AskRegistry(TDBNEdit& edit);
    void ShowPersonnelFile();
    bool MayUsePersonnelFile(int file) const;

    bool IsBeingChanged() const;
    void CheckUnion();
    void StoreNewCodes() const;
    std::optional<TLookupLogin> LoginToCheck(const TDBNEdit& edit) const;
    std::optional<TLookupLogin> LoginToPick(TDBNEdit& edit);

    void ShowLastNumber(const QString& select);
    void OpenDeclaration(int program);
    void ReportHiring() const;

    void ApplyEntryDate();
    void CheckCard();
    void CopyMonthToCard();
    void FillAuditColumns();
    void SetWageFromScale();
    void ApplyWageScale(const QString& select);
    void ClearExitOfRehired();
    bool ConfirmDeletingLaterMonths() const;
    QString FromLaterMonthsSql() const;
    void StoreMonth();
    void StoreFirstEntry() const;

    // The employee's wage code and entry date, as they were when he was last shown or saved.
    QString shownCode_;
    TDateTime shownEntry_ = 0;

    std::optional<ChangedMonth> changed_;  // the month that is being saved
    bool hasScaleWage_ = false;            // the save that is running sets the wage from the scale
    QStringList shownDetails_;
    bool FReadOzlukId = false;                    // employees are hired from personnel files
    int copiedFile_ = 0;                          // personnel file from which the new card was filled
    QString unconfirmedIdentity_;                 // number that the registry has just not confirmed
    TDBNEdit* uncheckedIdentityField_ = nullptr;  // its number is checked once the birth date is entered
    std::set<const TControl*> hiddenByDesign_;
    bool isMonthly_ = true;               // the fields of the employee month are active, not those of the card
    bool isPastMonth_ = false;            // the employee left earlier: his last month is shown, but never stored
    bool isFilling_ = false;              // values come from the program, not from the user
    bool keepsFocusAfterNumber_ = false;  // after a new number was typed, the focus stays where the user moved it
    bool wasHired_ = false;               // the save that is running hires the employee
};
