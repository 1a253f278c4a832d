#include <QRegularExpression>

#include "framework/database/database_files.h"
#include "framework/database/routines.h"
#include "framework/foundation/sql_text.h"

// Registers the databases of the suite when the library is loaded: "company", of which every installation has one or
// more, and "family", the one beside them that they share. Their tables, views, indexes and triggers are SQL files in
// this folder.

namespace {

// Every text column compares as the database does; the files need not say so each time.
QString AddCollation(QString tables) {
    static const QRegularExpression textType(uR"(\b((var)?char\(\d+\)|text\b))"_s);
    return tables.replace(textType, u"\\1 COLLATE TRSQL"_s);
}

// Programs name most base tables without their TBL. What a session sees under the plain name is its own company, or
// its own branch and the rows of all branches; a head office sees everything.
constexpr auto CompanyTables =
    u"AYORTASI BANKA BANKABCK BEMKATILIM BORCTAKIP BORCTAKIPPH FK5510M80SARKAN FPUAN FPUANTAJ GELIR GIRCIK GLOB "
    "GUNDEVAM HARCTRA HESAP HESAPDET K5510M80SARKAN KARTX KIDEMPUA KODPRM MUHDETAY MUHTASAR NEMA OZGELIR "
    "PERSDET1SICIL PUANTAJ SABITKYK SICIL SICILAY SICILEK SICILGECMIS SICIZIN SIRKET SIRKETAY VERGIIADE";
constexpr auto BranchTables = u"KASAMAS MUHFIS MUHMAS WORKFLOWTRA WORKPATH WORKPATHOPERATOR WORKPATHTRA";
constexpr auto UnfilteredTables =
    u"AFATUPRM BANKA_SUBE BCEK BSEN CARIPARAM CASABIT HASHTAGMAS HASHTAGTRA HASHTAGTRATABLEVIEW KULLANP KULLANPROGP "
    "LOCKEDDATAMAS LOCKEDDATAYETKILILER LOCKEDDATA_MAPPING LOGPARAM MCEK MESLEK MSEN MUHAGEC MUHAPRM MUPLAN PARAM "
    "PROJE RAPORSONUC RAPORTASLAK RAPORTASLAKVARSAYILAN RAPORTASLAKYETKILILER SFATUPRM STOKPARAM TEKLIFPRM";

const QString CompanyCondition = u"(ZELMERKEZ()=1 OR %1.ISYERI=ZELISYERI())"_s;
const QString BranchCondition = u"(ZELMERKEZ()=1 OR %1.SUBE_KODU IN (ZELSUBE(),-1))"_s;

void AddViewsWithoutPrefix(DatabaseDefinition& company, QStringView names, const QString& filter) {
    for (const QStringView name : names.split(u' ')) {
        const QString view = name.toString(), table = u"TBL"_s + view;
        const QString condition = filter.isEmpty() ? QString() : filter.arg(view);
        company.views.push_back({view, table, condition});
        company.derived += Sql(u"CREATE VIEW %1 AS SELECT %1.* FROM %2 %1%3;\n", Raw(view), Raw(table),
                               Raw(condition.isEmpty() ? QString() : u" WHERE "_s + condition));
    }
}

// Views with columns of their own that programs write all the same.
void AddWritableViews(DatabaseDefinition& company) {
    const std::pair<const char16_t*, const char16_t*> written[] = {
        {u"PERGENEL", u"TBLSIRKET"},
        {u"SICILAYEKR", u"TBLSICILAY"},
        {u"PUAN", u"TBLPUAN"},
        {u"KIDEM", u"TBLKIDEM"},
        {u"KIDEMEKR", u"TBLKIDEM"},
        {u"PERPROVIZYON", u"TBLPERPROVIZYON"},
        {u"BEMKATILIMEKR", u"TBLBEMKATILIM"},
    };
    for (const auto& [view, table] : written) {
        const QString name = QString::fromUtf16(view);
        company.views.push_back({name, QString::fromUtf16(table), CompanyCondition.arg(name)});
    }
}

// A table is changed where it is declared, and older files follow. Only values that move or go need a file in
// `upgrades`: the first leads to version 2, and so on.
void AddUpgrades(DatabaseDefinition& definition) {
    for (const QString& name : ListDatabaseFiles(definition.name + u"/upgrades"_s))
        definition.upgrades.push_back(AddCollation(ReadDatabaseFile(name)));
    definition.version = int(definition.upgrades.size()) + 1;
}

DatabaseDefinition Company() {
    DatabaseDefinition company;
    company.name = u"company"_s;
    company.attachedAs = u"ZELVAR"_s;
    company.attachedDefinition = u"family"_s;

    company.tables = AddCollation(ReadDatabaseFolder(u"company/tables"_s));
    AddUpgrades(company);
    AddViewsWithoutPrefix(company, CompanyTables, CompanyCondition);
    AddViewsWithoutPrefix(company, BranchTables, BranchCondition);
    AddViewsWithoutPrefix(company, UnfilteredTables, {});
    AddWritableViews(company);
    company.derived += ReadDatabaseFolder(u"company/views"_s) + ReadDatabaseFolder(u"company"_s);

    AddSessionRoutines(company);
    AddServiceRoutines(company);
    AddPayrollRoutines(company);
    AddAccountingRoutines(company);
    AddLogRoutines(company);
    AddTagRoutines(company);
    return company;
}

DatabaseDefinition Family() {
    DatabaseDefinition family;
    family.name = u"family"_s;
    family.tables = AddCollation(ReadDatabaseFolder(u"family/tables"_s));
    AddUpgrades(family);
    family.derived = ReadDatabaseFile(u"family/views.sql"_s);
    return family;
}

[[maybe_unused]] const bool registered = [] {
    RegisterDatabaseDefinition(Company());
    RegisterDatabaseDefinition(Family());
    return true;
}();

}  // namespace
