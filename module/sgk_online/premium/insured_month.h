#pragma once

#include "module/engine/days/leave_days.h"
#include "module/engine/results/premium_document.h"
#include "module/sgk_online/premium/declared_company.h"

// Premium days and their premium base.
struct InsuredPart {
    double Gun = 0;
    double Kazanc = 0;
    double Kazanc_Ucret = 0;  // wage part of the base; the rest is bonus
    double UzakCalismaGunu = 0;

    InsuredPart operator-(const InsuredPart& other) const {
        return {Gun - other.Gun, Kazanc - other.Kazanc, Kazanc_Ucret - other.Kazanc_Ucret,
                UzakCalismaGunu - other.UzakCalismaGunu};
    }
};

// One line of the printed document, or one row of an e-declaration.
struct InsuredLine : InsuredPart {
    QString belge;  // kind of document on which the line stands
    QString Kanun;
    int GirGun = 0;  // day of the entry in this month, 0 if there is none
    int CikGun = 0;
    QString CikNeden;
    MissingDays missing;
    bool countsPerson = true;  // set for only one of an employee's lines on a document
    double ordinaryDays = 0;   // days that are not underground, notional service or research
};

// Divides an employee's month into lines for the premium documents that SGK wants separately: by remission law, paid
// leave, special work and period of employment. Special work is work underground, notional service or research; the
// engine calls each of them "maden".
class InsuredMonth {
public:
    // `row` must be a row of PremiumEmployeesSql, and its query must not move on while this object exists.
    InsuredMonth(const PremiumOptions& options, const DeclaredCompany& company, const TDataSet& row);

    // Call only one of these two, and only once. PrintedLines also adds the employee to `totals`.
    std::vector<InsuredLine> PrintedLines(PremiumDocBuffers& totals);
    std::vector<InsuredLine> DeclaredRows();

    const puantaj_record& CalculatedPayroll() const { return calculated_; }

private:
    enum class RowKind { Normal, Special, FirstServiceYear, SecondServiceYear, Rest };
    // The part of the month for which law 5921 or law 6111 remits premiums.
    struct RemittedFigures {
        double days, base, wage;
    };

    // insured_month.cpp: the calculated month, and the law under which it is declared
    void ReadEntryExitOfMonth();
    bool ComputeEmployeeMonth(PremiumDocBuffers& totals);
    void KeepResearchOfEarlierParts();
    void DetectRemissionMembership();
    void JoinEarlierParts();
    void Apply5763PartForPrint();
    void KeepPartAfterFifthYear();
    std::optional<double> DocumentBase();
    std::optional<double> FivePointsDocumentBase() const;
    void DecideLawCode();
    bool IsOnPrintedDocument() const;
    bool IsDeclaredUnderRemissionLaw() const;
    bool PrintsRestOfRemission() const;
    bool IsRemissionMember() const { return isUnder5763_ || isUnder5921_ || isUnder6111_; }
    bool Is5763Exhausted() const;
    bool Is5763Ending() const;
    double RemissibleDays() const;
    bool Is5921Partial() const;
    bool Is6111Partial() const;
    bool IsPartlyRemitted() const { return Is5921Partial() || Is6111Partial(); }
    bool HasK5763M24Terkin() const;
    RemittedFigures RemittedPart() const;
    bool IsRemittedPartSpecial() const;
    InsuredPart UnremittedSpecialPart() const;
    InsuredPart SpecialOfPrintedLaw() const;
    InsuredPart UnremittedPart() const;

    // insured_values.cpp: days, bases and missing days
    void PrepareRowValues();
    void ComputeNormalDaysAndBases();
    InsuredPart ChooseNormalPart() const;
    void ComputeLeaveDaysAndBase();
    void ComputeMadenDaysAndBases();
    void Compute5763Split();
    MissingDays ComputeMissingDays(const InsuredLine& line, const QString& law, RowKind kind) const;
    double DeclaredDaysOfMonth(double declared) const;
    void AddDaysOfOtherDocuments(MissingDays& missing, double days, double daysOfMonth, const QString& law) const;
    void ExtendMissingDaysToEmployment(MissingDays& missing, double days, double declared) const;
    MissingDays Compute5763PartMissingDays(bool isFirst, double daysOfMonth) const;
    TDateTime StartOfService() const;
    bool IsArgeNotRetired() const { return PJ.Arge && status_ != 'E'; }
    bool IsPositiveDays(double days) const { return !options_.isDifference && days > 0; }
    bool IsSpecialWorker(double days) const { return IsArgeNotRetired() || PJ.itibari || days > 0; }
    bool HasSpecialWork() const { return IsSpecialWorker(PJ.maden_gun + FromEarlierParts(u"DEV_MADEN_GUN")); }
    double GetMadenGun() const { return HasSpecialWork() ? PJ.maden_gun : 0; }
    double GetMadenBase() const { return HasSpecialWork() ? PJ.maden_isvr_hes : 0; }
    double GetDevMadenGun() const { return FromEarlierParts(u"DEV_MADEN_GUN"); }
    double GetDevMadenBase() const { return HasSpecialWork() ? FromEarlierParts(u"DEV_MADEN_IMA") : 0; }
    double MadenWage(double wage) const;
    double SpecialDaysOfServiceYear(bool isFirst) const;
    InsuredPart OrdinaryPartOfServiceYear(bool isFirst) const;
    // Returns the amount that earlier parts of the month have stored in `column`. A difference payroll doesn't include
    // them, so it gets 0.
    double FromEarlierParts(QStringView column) const { return options_.isDifference ? 0 : Amount(row_, column); }
    // The same for ordinary days and bases. For a remission member it returns 0, because JoinEarlierParts has added
    // them already.
    double FromEarlierPartsIfNotJoined(QStringView column) const {
        return IsRemissionMember() ? 0 : FromEarlierParts(column);
    }

    // insured_rows.cpp: the lines
    bool HasDaysOrBase(const InsuredPart& part) const { return IsPositiveDays(part.Gun) || part.Kazanc > 0; }
    bool HasRestRow() const;
    void AddInsuredRowsOfEmployee();
    void AddServiceYearRows();
    void AddSpecialRows();
    void AddRestRow();
    void AddNormalLines();
    void AddLines(const InsuredPart& part, RowKind kind, double otherDays);
    void AddInsuredRow(const InsuredPart& part, RowKind kind);
    bool HasNotionalService() const;
    QString OrdinaryDocumentKind() const;
    void SelectRowDocument(InsuredLine& line, RowKind kind) const;
    QString LawOfRest() const;
    RowKind KindOfPrintedLine() const;
    Employments EmploymentsBeginningOrEnding() const;
    void EmitRowsPerEmploymentPeriod(const Employments& periods, const InsuredPart& part, RowKind kind,
                                     double otherDays);

    const PremiumOptions& options_;
    const DeclaredCompany& company_;
    const TDataSet& row_;
    const EmployeeMonth month_;
    const char status_;            // N normal, C apprentice, E pensioner, Y foreigner
    const QString registeredLaw_;  // five characters, like printedLaw_
    const QString printedLaw_;     // empty in an e-declaration
    QString law_;

    Employment employment_;  // the latest entry, and the last exit within the month
    puantaj_record calculated_;
    puantaj_record whole_;  // only for a remission member: the month with its earlier parts
    puantaj_record PJ;      // the part of the month that belongs to the current document
    bool isUnder5763_ = false, isUnder5921_ = false, isUnder6111_ = false;
    bool has6111Ended_ = false;
    bool showsNormalDays_ = false;      // this is the remission's own document, which has his normal days
    bool missesOtherDocument_ = false;  // days on his other document count as missing here

    InsuredPart normal_, maden_, leave_;
    double firstYearWage_ = 0, secondYearWage_ = 0;
    QString secondYearLaw_;
    std::vector<InsuredLine> lines_;
};
