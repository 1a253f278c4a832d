#include "tests/support/company_database.h"

#include <QDir>

#include "platform/runtime/number_text.h"

namespace {

QString ConnectionStringOf(const QTemporaryDir& folder) {
    return u"Provider=Embedded;Definition=company;Data Source=%1;User ID=DENEME"_s.arg(
        folder.filePath(u"company.db"_s));
}

std::unique_ptr<SqlDriver> Open(const QTemporaryDir& folder) {
    return SqlDrivers::Open(ConnectionSettings::Parse(ConnectionStringOf(folder)));
}

// Creating hundreds of tables takes longer than most tests, so it is done once, and each test gets a copy.
const QTemporaryDir& EmptyDatabase() {
    static const QTemporaryDir folder;
    static const bool made = Open(folder) != nullptr;
    Q_UNUSED(made);
    return folder;
}

std::unique_ptr<SqlDriver> OpenCopy(const QTemporaryDir& folder) {
    const QDir made(EmptyDatabase().path());
    for (const QString& file : made.entryList(QDir::Files)) QFile::copy(made.filePath(file), folder.filePath(file));
    return Open(folder);
}

}  // namespace

CompanyDatabase::CompanyDatabase(const std::function<void(SqlDriver&)>& fill) : driver_(OpenCopy(folder_)) {
    if (fill) fill(*driver_);
}

QString CompanyDatabase::ConnectionString() const { return ConnectionStringOf(folder_); }

void CompanyDatabase::LogIn(const QString& company, bool isHeadOffice) {
    driver_->Execute(u"EXEC ZSP_FRZELSESGUNCELLE 1,'DENEME','%1',1,'H','H',0,'H','%2','','0','0'"_s.arg(
        company, isHeadOffice ? u"E"_s : u"H"_s));
}

Variant CompanyDatabase::Value(const QString& text, std::span<const Variant> parameters) {
    const std::unique_ptr<SqlRows> rows = driver_->Execute(text, parameters);
    return rows && rows->Next() ? rows->Value(0) : Variant();
}

QStringList CompanyDatabase::Rows(const QString& text, std::span<const Variant> parameters) {
    const auto shown = [](const Variant& value) {
        if (value.IsNothing()) return u"NULL"_s;
        if (value.VarType() == Variant::Type::Date) return DateToIso(value.ToDate());
        if (value.VarType() == Variant::Type::Double) return FloatToText(value.ToDouble(), FormatSettings::Invariant());
        return value.ToText();
    };
    QStringList result;
    const std::unique_ptr<SqlRows> rows = driver_->Execute(text, parameters);
    while (rows && rows->Next()) {
        QStringList columns;
        for (size_t i = 0; i < rows->Columns().size(); ++i) columns.append(shown(rows->Value(int(i))));
        result.append(columns.join(u'|'));
    }
    return result;
}
