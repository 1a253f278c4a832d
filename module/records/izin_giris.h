#pragma once

#include "module/records/izin_giris.form.h"
#include "module/records/leave_entries.h"
#include "module/shell/pchild_form.h"

class TField;

// Program 194: one employee's leave, entitlements and missing days, with what is left of his leave. Kind and start name
// an entry: other ones lead to another entry, or begin it.
class TizinGiris : public TPFormChild, public TizinGirisComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    // For the employee of the payroll window, whose lines tell how many days to propose. With EksGun it is for his
    // missing days: CalisGn less those that are paid. FromUyari lets them be entered where leave is kept elsewhere.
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
    // What a new entry has before anything is typed: none of it is input that could be lost.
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
    double FIsGun = 0;  // proposed for a new entry
    QString Sicil;      // whose entries are shown

    const NewEntryValues* newEntryValues_ = nullptr;
    TDateTime countedReturnDate_ = 0;  // the date that the entry's days belong to
    bool isMoving_ = false;            // of its own accord: the user has left no field
};
