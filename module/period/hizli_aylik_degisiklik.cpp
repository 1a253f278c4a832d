/*
 * Adapts the form for quick changes to the monthly employee records. FormCreate names the columns
 * that can restrict a change and those that can receive a value. ObjectionTo checks an entered
 * value and returns the text of an objection, or an empty string if there is none. Change limits
 * the change to the chosen companies, asks before payroll lines are lost and passes the change on
 * to ChangeEmployeeMonths.
 */
#include "module/period/hizli_aylik_degisiklik.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/amounts.h"
#include "module/common/account_codes.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/standard.h"

#include "module/period/hizli_aylik_degisiklik.form.inc"

namespace {

const ProgramForm<THizliAylikDegisiklik> registration;

constexpr int ProjectText = 1494;

bool HasMatchingRow(TXQuery& query, const QString& select) { return query.RecSQL(TXQuery::SQLWithNoLock(select)); }

// Projects are kept in the accounting database, where the company has one.
QString ObjectionToProject(const QString& code) {
    // Without an accounting login there is no list of projects to compare with, so the code is
    // accepted as it was entered.
    const std::optional<TLookupLogin> books = AccountingLogin(*MirMainForm->xqPerGenel);
    if (!books) return {};
    try {
        if (HasAccountingRow(*books, Sql(u"SELECT proje_KODU FROM PROJE WHERE PROJE_KODU = %1", code))) return {};
        return u"Böyle bir proje tanımlı değil."_s;
    } catch (const Exception&) {
        // A failed lookup is an objection too, with a text of its own: otherwise a code that
        // nobody could check would pass as a known project.
        return u"Proje kodu kontrol edilemedi: muhasebedeki projeler okunamadı. Sistem yöneticinize başvurunuz."_s;
    }
}

}  // namespace

void THizliAylikDegisiklik::FormCreate(TObject* Sender) {
    TPHizliDegForm::FormCreate(Sender);
    QList<Column> restricted = {{u"gocmenmi", 599}, {u"sakatlikderece", 600}, {u"indirimdilek", 601},
                                {u"emeklino", 602}, {u"dogumtarihi", 603},    {u"BUNYE_GIRTAR", 10243}};
    // An entry with the number 0 brings its caption along as text, while the others refer to a
    // numbered text.
    QList<Column> changed = {{u"hesapkodu", 260},
                             {u"ucreti", 288},
                             {u"ucret_nevi", 287},
                             {u"tas_var", 604},
                             {u"tasgeri", 714},
                             {u"sendika", 597},
                             {u"neti", 466},
                             {u"nettengit", 465},
                             {u"doviz_maas", 291},
                             {u"doviz_cinsi", 290},
                             {u"DOGRUDANGIDER", 1405},
                             {u"ASGARI_UCRETLI", 14494},
                             {u"B_YEDEK1", 0, u"AGİ Dagil Çocuk Sayısı"},
                             {u"C_YEDEK2", 0, u"Eş AGİ ye Dahil"},
                             {u"S_YEDEK2", 793}};
    // The project columns have to be appended before NameColumns receives the lists.
    if (Session().Proje_Uygulamasi() == u'E') {
        restricted.append({u"proje_kodu", ProjectText});
        changed.append({u"projekodu", ProjectText});
    }
    NameColumns(u"SICILAY"_s, restricted, changed);
}

void THizliAylikDegisiklik::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(134); }

QString THizliAylikDegisiklik::ObjectionTo(const QString& column, const QString& value) {
    const QString objection = TPHizliDegForm::ObjectionTo(column, value);
    // An objection of the base form takes precedence. An empty value skips the lookups below,
    // since it names no row that could be found.
    if (!objection.isEmpty() || value.isEmpty()) return objection;
    // The comparison is case-sensitive, so the column has to arrive in upper case, although
    // FormCreate lists it as sendika.
    if (column == u"SENDIKA" &&
        !HasMatchingRow(*Check_Query, Sql(u"SELECT sendika_kod from sendika where sendika_kod = %1", value)))
        return u"Böyle bir sendika tanımlı değil."_s;
    if (column == u"DOVIZ_CINSI" &&
        !HasMatchingRow(*Check_Query, Sql(u"SELECT sira from kur where sira = %1", TextToInt(value))))
        return u"Böyle bir döviz cinsi tanımlı değil."_s;
    return column == u"PROJEKODU" ? ObjectionToProject(value) : QString();
}

// The companies on the first page always limit this change, even when their line was removed from the restrictions.
void THizliAylikDegisiklik::Change(BatchRun& run, QuickChange change) {
    // The companies are added before the employees are counted, so that the number in the question
    // and the change itself rest on the same conditions.
    if (const QString companies = RehberIsyeriKisit(); !companies.isEmpty()) change.conditions.append(companies);
    if (const int employees = CountEmployeesLosingLines(change); employees > 0) {
        const QString question =
            u"Hesap kodu değişince %1 personelin bu aya ait puantajı, girilmiş gün ve tutarlarla birlikte silinip "
            "yeniden oluşturulacak. Devam edilsin mi?"_s;
        // Declining ends the method before ChangeEmployeeMonths is called, so the entered days and
        // amounts are kept.
        if (!Agrees(question.arg(employees))) Abort();
    }
    ChangeEmployeeMonths(run, change);
}

#include "moc_hizli_aylik_degisiklik.cpp"
