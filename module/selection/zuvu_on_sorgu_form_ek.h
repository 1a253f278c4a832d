#pragma once

#include "module/common/months.h"
#include "module/selection/zuvu_on_sorgu_form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.form.h"

// Asks which employees a program is for: at the head office those of a range of companies, otherwise those of the
// current one. What is filled in on the first page becomes restrictions and sorting when the page is left.
class TZuvuOnSorguFormEk : public TZuvuOnSorguForm, public TZuvuOnSorguFormEkComponents {
    Q_OBJECT
    Q_PROPERTY(int CikisTarIndex MEMBER CikisTarIndex)
    Q_PROPERTY(int GirisTarIndex MEMBER GirisTarIndex)
    Q_PROPERTY(bool GirCikKisitAt MEMBER GirCikKisitAt)

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    // The fields of the exit date and the entry date, and whether to select only employees who worked in the current
    // month.
    int CikisTarIndex = 15;
    int GirisTarIndex = 14;
    bool GirCikKisitAt = true;
    bool includesLaterEntries = false;  // also select employees who start after the current month
    bool needsEmployeeMonth = true;     // select only employees with a payroll in the current month
    bool needsSameMonth = false;        // leave out companies whose open month isn't that of the current company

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
    // SQL for a day of the month in which the card's company works: the selected companies may be in different months.
    // `cards` is the table of the cards.
    QString FirstDay(const QString& cards) const { return DayOfMonth(&YearMonth::FirstDay, cards); }
    QString LastDay(const QString& cards) const { return DayOfMonth(&YearMonth::LastDay, cards); }
    QStringList NotesOnLeftOutCompanies() const override;

private:
    QString OfCompanies() const;
    QString DayOfMonth(TDateTime (YearMonth::*day)() const, const QString& cards) const;
    void PickEmployee(TZelEdit& target);
    void SortAsChosen();
};
