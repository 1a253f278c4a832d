#pragma once

#include "module/records/izin_giris.form.h"
#include "module/records/leave_entries.h"
#include "module/shell/pchild_form.h"

class TField;

// Program 194: one employee's leave, earned leave and missing days, with his leave balance. An entry is identified by
// its kind and start date: choosing others shows another entry, or begins one.
class TizinGiris : public TPFormChild, public TizinGirisComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    // Opens the form for the employee in the payroll window, and proposes the days that follow from his payroll lines.
    // With `EksGun` these are missing days: `CalisGn` less the paid days. With `FromUyari` they can be entered even if
    // the human-resources module keeps the leave.
    static TizinGiris* AlterCreate(TComponent* Owner, int ModulId, int ProgId, const QString& SicNo, bool EksGun,
                                   const QString& HesKod, const QString& Ucr_Nev, double GunSt, double CalisGn,
                                   bool FromUyari);

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void IzinSourceStateChange(TObject* Sender);
    void IzinSourceDataChange(TObject* Sender, TField* Field);
    void SicilNoExit(TObject* Sender);
    void nedenChange(TObject* Sender);
    void BasTarExit(TObject* Sender);
    void BittarExit(TObject* Sender);
    void NedenKodChange(TObject* Sender);
    void GolgeEnter(TObject* Sender);
    void izingridDblClick(TObject* Sender);
    void SicIzinQAfterInsert(TObject* Sender);
    void SicIzinQBeforePost(TObject* Sender);
    void SicIzinQAfterPost(TObject* Sender);
    void SicIzinQBeforeDelete(TObject* Sender);
    void SicIzinQAfterDelete(TObject* Sender);

private:
    // The values of a new entry before anything is typed. None of them is input that could be lost.
    struct NewEntryValues {
        LeaveEntry entry;
        TDateTime returnDate = 0;
        double workDays = 0;
    };

    bool IsNewRow() const;
    bool HasCountedDays() const;
    LeaveEntry Entry() const;
    TDateTime ReturnDate() const;
    void FocusField(TWinControl& field);

    void ChooseEmployee(const QString& number);
    void OpenEntries(const QString& condition);
    void ShowBalance();
    void SuggestDays();
    void ShowEntry(const LeaveEntry& entry);
    void BeginEntry(const NewEntryValues& values);
    void ConfirmOverlap(TWinControl& field) const;
    void CountDays();
    void CheckDaysAndSetSign();
    void CheckThatLeaveIsKeptHere() const;

    QString FSicilNo, FHesapKod, FUcr_Nev;
    bool FEksGun = false;
    bool FFromUyari = false;
    double F_GS = 0;
    double FCalisGn = 0;
    double FIsGun = 0;  // days proposed for a new entry
    QString Sicil;      // number of the employee whose entries are shown

    const NewEntryValues* newEntryValues_ = nullptr;
    TDateTime countedReturnDate_ = 0;  // return date for which the entry's days were counted
    bool isMoving_ = false;            // the program moves the focus, so the user has left no field
};
