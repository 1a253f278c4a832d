#include <QRegularExpression>

#include "framework/database/database_files.h"
#include "framework/database/routines.h"
#include "framework/foundation/sql_text.h"

// Registers the definitions of the suite's databases when the library is loaded: "company", of which every installation
// has one or more, and "family", which they share. Their tables, views, indexes and triggers are SQL files in this
// folder.

namespace {

// Adds the database's collation to every text column, so that the SQL files needn't repeat it.
QString AddCollation(QString tables) {
    static const QRegularExpression textType(uR"(\b((var)?char\(\d+\)|text\b))"_s);
    return tables.replace(textType, u"\\1 COLLATE TRSQL"_s);
}

// Programs use most base tables through a view without the prefix TBL. Views of CompanyTables show only the rows of the
// session's company, those of BranchTables the rows of its branch and the rows for all branches. A head office sees all
// rows.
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

// Lets programs write to views that have columns of their own, by naming the base table of each.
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

// To change a table, edit its declaration: older files are adapted by themselves. Only values that move or are removed
// need a file in `upgrades`. The first of these files leads to version 2, the next one to 3.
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
