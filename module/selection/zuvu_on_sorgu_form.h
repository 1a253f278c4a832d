#pragma once

#include <initializer_list>
#include <vector>

#include "framework/reports/on_sorgu_form.h"
#include "module/selection/zuvu_on_sorgu_form.form.h"

class TDataSet;
class TZelEdit;

// What a report asks for beyond what its user chose.
struct TRaporBazindaKisit {
    quint8 SahaNo = 0;  // number of the field; 0 for an entry that is not used
    quint8 KisitTuru = IsEqual;
    QString Deger;        // as it stands in SQL
    bool VeVeya = false;  // joined with and, not with or
    bool Ise = false;     // holds as written, not negated
    int MetinNo = 0;      // of its caption
};

// The selection form of every report and batch program of the payroll.
class TZuvuOnSorguForm : public TOnSorguForm, public TZuvuOnSorguFormComponents {
    Q_OBJECT

public:
    using TOnSorguForm::TOnSorguForm;

    // Filled by the report from the first entry on.
    std::array<TRaporBazindaKisit, 20> Rapor_bazinda_kisitlar;
    QString HeaderStr;  // at the top of the report's pages

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

    void Genel_kisit_sifirla();
    bool genel_kisit_varmi() const { return Rapor_bazinda_kisitlar[0].SahaNo > 0; }
    // A difference payroll is also for those who left since then: the restriction of the exit date goes back.
    void FarkYilAyKisitAyar(int yil, int ay);

    virtual QString IsyeriKisit() const;  // the companies that are asked for, as a condition

protected:
    struct QuickFilter {
        int field;
        int kind;
        QString value;
        int caption;  // number of its text
        bool appliesAsWritten = true;
        bool isAnd = true;
        bool isChosen = false;  // by what the clerk has typed
    };

    void NameFields(std::initializer_list<int> captions, const QString& statement);
    void OpenPeriod(TXQuery& company);

    // Each goes below the restrictions that are there. What was left empty restricts nothing.
    void Restrict(const QuickFilter& filter);
    void RestrictRange(int field, int caption, const QString& first, const QString& last);
    void RestrictLike(int field, int caption, const TZelEdit& code);
    // Account, group, codes 1 to 5 and detail code are fields in a row.
    void RestrictCodes(int firstField, std::initializer_list<const TZelEdit*> codes);
    // Whether one of them is about the exit date.
    bool AddReportRestrictions(int exitDate);
    // Days as they stand in SQL. The entry's line goes below the exit's.
    void RestrictExit(int exitDate, const QString& earliest);
    void RestrictEntry(int entryDate, const QString& latest);
    // What the user has made of it since stays until other fields are asked for.
    void SortBy(const std::vector<int>& fields);

    void PickDuty(TZelEdit& target);

    bool UseTagField() const override { return false; }  // nothing here can be tagged
    QString PermittedRecordsCondition() const override;
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    // Names those he asked for beside the open ones: he would take what lacks them for the whole.
    void WarnAboutForbiddenCompanies() const;
    int FindExitDateLine() const;  // -1 for none
    QString EntryOrEarlierEmployment() const;

    std::vector<int> sortedBy_;
    QString latestEntry_;
};

// Of the company's current month.
TDateTime FirstDayOfPeriod(const TDataSet& company);
TDateTime LastDayOfPeriod(const TDataSet& company);
// An empty code is no limit.
QString CompaniesBetweenCondition(const QString& first, const QString& last);
// The employees who had not left before that day.
QString NotLeftBeforeCondition(const QString& day);
