#pragma once

#include "module/common/months.h"
#include "module/selection/zuvu_on_sorgu_form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.form.h"

// Asks which employees a program is for: of a range of companies at the head office, else of the current one. What is
// filled in on its first page becomes restrictions and the order when the page is left.
class TZuvuOnSorguFormEk : public TZuvuOnSorguForm, public TZuvuOnSorguFormEkComponents {
    Q_OBJECT
    Q_PROPERTY(int CikisTarIndex MEMBER CikisTarIndex)
    Q_PROPERTY(int GirisTarIndex MEMBER GirisTarIndex)
    Q_PROPERTY(bool GirCikKisitAt MEMBER GirCikKisitAt)

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    // The fields of the exit and the entry date, and whether only those who worked in the current month are meant.
    int CikisTarIndex = 15;
    int GirisTarIndex = 14;
    bool GirCikKisitAt = true;
    bool includesLaterEntries = false;  // also who starts after it
    bool needsEmployeeMonth = true;     // only who has a payroll in it

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void OnSorguExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void sicilno1Exit(TObject* Sender);
    void sirket1Exit(TObject* Sender);
    void sicilno1_rehberClick(TObject* Sender);
    void sicilno2_rehberClick(TObject* Sender);
    void heskod_rehberClick(TObject* Sender);
    void GorevRClick(TObject* Sender);

    QString IsyeriKisit() const override;
    virtual void KolayKisitlar();

protected:
    // Of the month in which the card's company is, as it stands in SQL: the chosen ones need not be in the same.
    QString FirstDay(const QString& cards) const { return DayOfMonth(&YearMonth::FirstDay, cards); }
    QString LastDay(const QString& cards) const { return DayOfMonth(&YearMonth::LastDay, cards); }

private:
    QString OfCompanies() const;
    QString DayOfMonth(TDateTime (YearMonth::*day)() const, const QString& cards) const;
    void PickEmployee(TZelEdit& target);
    void SortAsChosen();
};
