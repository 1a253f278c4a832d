#pragma once

#include "module/engine/days/leave_days.h"
#include "module/engine/results/premium_document.h"
#include "module/sgk_online/premium/declared_company.h"

// Premium days with their base.
struct InsuredPart {
    double Gun = 0;
    double Kazanc = 0;
    double Kazanc_Ucret = 0;  // the rest of the base is bonus
    double UzakCalismaGunu = 0;
};

// One line of the printed document, or one row of an e-declaration.
struct InsuredLine : InsuredPart {
    QString belge;  // kind and law of its document
    QString Kanun;
    int GirGun = 0;  // days of the month; 0 for none
    int CikGun = 0;
    QString CikNeden;
    MissingDays missing;
    bool countsPerson = true;  // one of an employee's lines does
    double ordinaryDays = 0;   // without those underground, of notional service and of research
};

// An employee's month, shared out among the documents of the institution: by the remission laws, by paid leave, by
// special work (the engine's "maden" part: underground, notional service, research) and by his periods of employment.
class InsuredMonth {
public:
    // The row is one of PremiumEmployeesSql, and stays the current one while this lives.
    InsuredMonth(const PremiumOptions& options, const DeclaredCompany& company, const TDataSet& row);

    // One of these two is asked, once. The first adds to the totals what it prints.
    std::vector<InsuredLine> PrintedLines(PremiumDocBuffers& totals);
    std::vector<InsuredLine> DeclaredRows();

    const puantaj_record& CalculatedPayroll() const { return calculated_; }

private:
    enum class RowKind { Normal, Special, FirstServiceYear, SecondServiceYear, Rest };
    // The part of the month that law 5921 or law 6111 remits.
    struct RemittedFigures {
        double days, base, wage;
    };

    // insured_month.cpp: what the month has, and under which law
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
    // What earlier parts of the month left; a difference payroll stands alone.
    double FromEarlierParts(QStringView column) const { return options_.isDifference ? 0 : Amount(row_, column); }
    // Of the ordinary days and bases: a member's month has them in it already.
    double FromEarlierPartsIfNotJoined(QStringView column) const {
        return IsRemissionMember() ? 0 : FromEarlierParts(column);
    }

    // insured_rows.cpp: the lines
    bool HasDaysOrBase(const InsuredPart& part) const { return IsPositiveDays(part.Gun) || part.Kazanc > 0; }
    bool HasRestRow() const;
    void AddInsuredRowsOfEmployee();
    void AddServiceYearRows();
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
    const QString registeredLaw_;  // five characters, as the next
    const QString printedLaw_;     // empty in an e-declaration
    QString law_;

    Employment employment_;  // the last entry, and the last exit within the month
    puantaj_record calculated_;
    puantaj_record whole_;  // a member's, with the earlier parts of the month
    puantaj_record PJ;      // what of it belongs to the document at hand
    bool isUnder5763_ = false, isUnder5921_ = false, isUnder6111_ = false;
    bool has6111Ended_ = false;
    bool showsNormalDays_ = false;      // the document is the remission's own
    bool missesOtherDocument_ = false;  // the days on his other document are missing days on this one

    InsuredPart normal_, maden_, leave_;
    double firstYearWage_ = 0, secondYearWage_ = 0;
    QString secondYearLaw_;
    std::vector<InsuredLine> lines_;
};
