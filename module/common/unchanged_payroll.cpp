#include "module/common/unchanged_payroll.h"

#include <QScopedValueRollback>
#include <algorithm>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"

namespace {

constexpr size_t EmployeesInBlock = 250;

const QString EmployeePlaceholder = u"SICILNO IN (:)"_s;

}  // namespace

thread_local UnchangedPayroll* UnchangedPayroll::outermost_ = nullptr;
thread_local UnchangedPayroll* UnchangedPayroll::run_ = nullptr;

struct UnchangedPayroll::Selected {
    explicit Selected(const QString& select) { query.RecSQL(select); }

    TXQuery query{nullptr};
    std::unordered_map<QString, std::vector<int>> places;
    int place = 0;
};

UnchangedPayroll::UnchangedPayroll() {
    if (!outermost_) outermost_ = this;
}

UnchangedPayroll::UnchangedPayroll(QStringList employees) : UnchangedPayroll() {
    if (run_) return;
    run_ = this;
    employees_ = std::move(employees);
    for (const QString& employee : employees_) keys_.push_back(DatabaseKey(employee));
    end_ = keys_.size();
}

UnchangedPayroll::UnchangedPayroll(TXQuery& employees) : UnchangedPayroll() {
    before_ = std::exchange(run_, this);
    rows_ = &employees;
    employees.First();
    for (const TXQuery& row : Rows(employees)) {
        employees_.append(::Text(row, u"SICILNO"));
        keys_.push_back(DatabaseKey(employees_.back()));
    }
    employees.First();
}

UnchangedPayroll::~UnchangedPayroll() {
    if (run_ == this) run_ = before_;
    if (outermost_ == this) outermost_ = nullptr;
}

UnchangedPayroll::Values& UnchangedPayroll::KeptValuesOfCompany() { return outermost_->values_[CurrentCompany()]; }

// Whether the employee is read together with others. When the run has reached an employee outside the current block,
// the next block begins with him. Any other employee outside the block is read alone.
bool UnchangedPayroll::IsReadInBlock(const QString& key) {
    const auto end = keys_.begin() + qsizetype(end_);
    if (std::find(keys_.begin() + qsizetype(first_), end, key) != end) return true;
    const size_t place = rows_ ? size_t(rows_->RecNo() - 1) : keys_.size();
    if (place >= keys_.size() || keys_[place] != key) return false;
    selected_.clear();
    first_ = place;
    end_ = std::min(place + EmployeesInBlock, keys_.size());
    return true;
}

std::shared_ptr<UnchangedPayroll::Selected> UnchangedPayroll::Select(const QString& employee, const QString& select,
                                                                     bool hasLines) {
    const QString key = DatabaseKey(employee);
    const auto alone = [&] {
        auto selected = std::make_shared<Selected>(select);
        std::vector<int>& places = selected->places[key];
        for (int place = 0; place < selected->query.RecordCount(); ++place) places.push_back(place);
        return selected;
    };
    if (!run_ && outermost_ && !hasLines) {
        if (std::exchange(outermost_->last_, key) != key) outermost_->selected_.clear();
        std::shared_ptr<Selected>& kept = outermost_->selected_[select];
        return kept ? kept : kept = alone();
    }
    if (!run_ || !run_->IsReadInBlock(key)) return alone();
    QString selectWithPlaceholder = select;
    selectWithPlaceholder.replace(Sql(u"SICILNO = %1", employee), EmployeePlaceholder);
    if (run_->selected_.try_emplace(selectWithPlaceholder).second) {
        auto block = run_->SelectBlock(selectWithPlaceholder);
        run_->selected_[selectWithPlaceholder] = std::move(block);
    }
    const std::shared_ptr<Selected> selected = run_->selected_[selectWithPlaceholder];
    return selected ? selected : alone();
}

// Returns nothing when the select fails outside a transaction. Then each employee is read alone, so that the error
// occurs when the run reaches the employee who causes it.
std::shared_ptr<UnchangedPayroll::Selected> UnchangedPayroll::SelectBlock(const QString& select) const {
    const QStringList block = employees_.mid(qsizetype(first_), qsizetype(end_ - first_));
    try {
        auto selected =
            std::make_shared<Selected>(QString(select).replace(EmployeePlaceholder, Sql(u"SICILNO IN (%1)", block)));
        int place = 0;
        for (const TXQuery& row : Rows(selected->query))
            selected->places[DatabaseKey(::Text(row, u"SICILNO"))].push_back(place++);
        selected->query.First();
        return selected;
    } catch (const EAbort&) {
        throw;
    } catch (const Exception&) {
        if (!IsInConnTransaction()) return nullptr;
        // The server may have ended the transaction because of the error, and later changes would be stored without the
        // earlier ones. So the run must end here. While the connection still works, the employee who causes the error
        // is found and named.
        const std::exception_ptr failure = std::current_exception();
        try {
            TXQuery(nullptr).OpenForTestConnection();
        } catch (const Exception&) {
            std::rethrow_exception(failure);
        }
        for (const QString& employee : block) try {
                Selected(QString(select).replace(EmployeePlaceholder, Sql(u"SICILNO = %1", employee)));
            } catch (Exception& error) {
                error.SetMessage(u"Personel: %1\r\n"_s.arg(employee) + error.Message());
                throw;
            }
        throw;
    }
}

RowsOf::RowsOf(const QString& employee, const QString& select, Contents contents)
    : selected_(UnchangedPayroll::Select(employee, select, contents == MayHaveLines)) {
    const auto found = selected_->places.find(DatabaseKey(employee));
    if (found != selected_->places.end()) places_ = found->second;
    // Tests also read the employee's rows alone and compare them. They differ when the select mixes employees, or when
    // the run changes the payroll after all; then he would get another employee's wage.
    if (!UnchangedPayroll::run_ || !UnchangedPayroll::run_->readsTwice_) return;
    const QScopedValueRollback<UnchangedPayroll*> noRun(UnchangedPayroll::run_, nullptr);
    if (const RowsOf alone(employee, select); Texts() != alone.Texts())
        qFatal("In a run, %s has other rows than alone, by\n%s\n%s\n%s", qPrintable(employee), qPrintable(select),
               qPrintable(Texts().join(u'\n')), qPrintable(alone.Texts().join(u'\n')));
}

double RowsOf::Number(double withoutRow) const { return IsEmpty() ? withoutRow : Row(0).Field(0)->AsFloat(); }
QString RowsOf::Text() const { return IsEmpty() ? QString() : Row(0).Field(0)->AsString(); }

const TXQuery& RowsOf::Row(size_t place) const {
    TXQuery& rows = selected_->query;
    rows.MoveBy(places_[place] - std::exchange(selected_->place, places_[place]));
    return rows;
}

QStringList RowsOf::Texts() const {
    QStringList texts;
    for (const TXQuery& row : *this) {
        QStringList values;
        for (const TField* field : row.Fields()) values.append(field->AsString());
        texts.append(values.join(u'|'));
    }
    return texts;
}
