#pragma once

#include <array>

#include "framework/forms/basis_zel_form.h"
#include "framework/forms/program_forms.h"
#include "framework/reports/on_sorgu_form.form.h"

// How a restriction compares its field with its value.
enum TKisitTuru : quint8 {
    IsEqual,
    IsLess,
    IsAtMost,
    IsGreater,
    IsAtLeast,
    IsBetween,  // the value is two, joined by AND
    IsLike,
    IsEqualOrEmpty,
    IsNotEqual,
    IsOneOf,
};

// Asks, before a report or a batch program runs, which records it is for and in which order. The forms of the reports
// derive from it: they name the fields that can be restricted, and run the report.
//
// A field is known by its number: that of the column of stquery, and of the line of SahaLB and OrderSahaLB.
class TOnSorguForm : public TBasisZelForm, public TOnSorguFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    static constexpr int RestrictionCount = 500;
    static constexpr int SortLevelCount = 3;
    static constexpr int NoField = 255;

    template <class Form>
    static Form* FormOlustur(const ProgramStart& start) {
        Form* form = start.textsOf >= 0
                         ? Form::template DilCreate<Form>(start.owner, start.textsOf, start.program, start.module)
                         : CreateComponent<Form>(start.owner, start.module, start.program);
        form->reportUnqId_ = start.reportId;
        return form;
    }
    const QString& ReportUnqId() const { return reportUnqId_; }  // names the report's templates and results

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void RaporBtn1Click(TObject* /*Sender*/) {}

    // --- Restrictions, by the line of KisitLB ---

    int GetSelectInfo(int index) const { return restrictions_.at(size_t(index)).field; }  // NoField: not used
    void SetSelectInfo(int index, int field) { restrictions_.at(size_t(index)).field = field; }
    int GetSelectTypeInfo(int index) const { return restrictions_.at(size_t(index)).kind; }
    void SetSelectTypeInfo(int index, int kind) { restrictions_.at(size_t(index)).kind = kind; }
    // As it stands in SQL.
    const QString& GetSelectInfoDetail(int index) const { return restrictions_.at(size_t(index)).value; }
    void SetSelectInfoDetail(int index, const QString& value) { restrictions_.at(size_t(index)).value = value; }
    bool GetSelectInfoNot(int index) const { return restrictions_.at(size_t(index)).holds; }  // false: negated
    void SetSelectInfoNot(int index, bool holds) { restrictions_.at(size_t(index)).holds = holds; }
    bool GetSelectInfoAndOr(int index) const { return restrictions_.at(size_t(index)).isAnd; }  // false: or
    void SetSelectInfoAndOr(int index, bool isAnd) { restrictions_.at(size_t(index)).isAnd = isAnd; }
    void ClearRestrictions();  // with their lines

    // --- Sorting, by its level ---

    int GetBreakInfo(int level) const { return sorting_.at(size_t(level)).field; }
    void SetBreakInfo(int level, int field) { sorting_.at(size_t(level)).field = field; }
    bool GetBreakOrderInfo(int level) const { return sorting_.at(size_t(level)).ascending; }
    void SetBreakOrderInfo(int level, bool ascending) { sorting_.at(size_t(level)).ascending = ascending; }
    void ClearSorting();  // with its lines

    // "TABLE.COLUMN"; empty before the form is shown.
    QString GetColumnNames(int field) const { return columnNames_.value(field); }

private:
    struct Restriction {
        int field = NoField;
        int kind = NoField;
        QString value;
        bool holds = true;
        bool isAnd = true;
    };
    struct SortLevel {
        int field = NoField;
        bool ascending = true;
    };

    void ReadColumns();

    QString reportUnqId_;
    std::array<Restriction, RestrictionCount> restrictions_;
    std::array<SortLevel, SortLevelCount> sorting_;
    QStringList columnNames_;
};
