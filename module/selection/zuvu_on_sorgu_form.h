#pragma once

#include <initializer_list>
#include <vector>

#include "framework/reports/on_sorgu_form.h"
#include "module/selection/zuvu_on_sorgu_form.form.h"

class TDataSet;
class TZelEdit;

// A restriction that a report adds to those of its user.
struct TRaporBazindaKisit {
    quint8 SahaNo = 0;  // number of the field; 0 for an entry that is not used
    quint8 KisitTuru = IsEqual;
    QString Deger;        // written as in SQL
    bool VeVeya = false;  // joined with and, not with or
    bool Ise = false;     // holds as written, not negated
    int MetinNo = 0;      // text number of its caption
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
    // Moves the restriction of the exit date back to that month, since a difference payroll also includes employees who
    // have left since then.
    void FarkYilAyKisitAyar(int yil, int ay);

    virtual QString IsyeriKisit() const;  // a condition for the selected companies

protected:
    struct QuickFilter {
        int field;
        int kind;
        QString value;
        int caption;  // number of its text
        bool appliesAsWritten = true;
        bool isAnd = true;
        bool isChosen = false;  // the clerk typed its value on the first page
    };

    void NameFields(std::initializer_list<int> captions, const QString& statement);
    void OpenPeriod(TXQuery& company);

    // These add a restriction below the existing ones. An empty range or code adds none.
    void Restrict(const QuickFilter& filter);
    void RestrictRange(int field, int caption, const QString& first, const QString& last);
    void RestrictLike(int field, int caption, const TZelEdit& code);
    // `codes` are those of the account, the group, codes 1 to 5 and the detail code, whose fields follow each other.
    void RestrictCodes(int firstField, std::initializer_list<const TZelEdit*> codes);
    // Adds the report's restrictions. Returns whether one of them is about the exit date.
    bool AddReportRestrictions(int exitDate);
    // The days are SQL expressions. The exit date must be restricted before the entry date.
    void RestrictExit(int exitDate, const QString& earliest);
    void RestrictEntry(int entryDate, const QString& latest);
    // Keeps the user's changes to the sorting until it is called with other fields.
    void SortBy(const std::vector<int>& fields);

    void PickDuty(TZelEdit& target);

    bool UseTagField() const override { return false; }  // no restriction by tags here
    QString PermittedRecordsCondition() const override;
    // Names the selected companies that the run leaves out, a line for each reason.
    virtual QStringList NotesOnLeftOutCompanies() const;
    // Returns a sentence that begins with `reason`, such as "Yetkiniz olmadığı için" (because you lack the right).
    static QStringList NoteOnLeftOut(const QStringList& companies, const QString& reason);
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    int FindExitDateLine() const;  // -1 for none
    QString EntryOrEarlierEmployment() const;

    std::vector<int> sortedBy_;
    QString latestEntry_;
};

// The first and the last day of the company's current month.
TDateTime FirstDayOfPeriod(const TDataSet& company);
TDateTime LastDayOfPeriod(const TDataSet& company);
// An empty code is no limit.
QString CompaniesBetweenCondition(const QString& first, const QString& last);
