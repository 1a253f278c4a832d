#include "module/sgk_online/portal/sgk_online.h"

#include <QFileInfo>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/row_texts.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/employment/employment_records.h"
#include "module/sgk_online/employment/premium_months.h"
#include "module/sgk_online/portal/portal_page.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/rounding.h"
#include "platform/services/whole_file.h"

namespace {

std::optional<PortalCredentials> ReadCredentialsOrWarn(const QString& company) {
    const auto credentials = ParsePortalCredentials(PortalCredentialsText(company));
    if (!credentials) ShowMessageBox(IncompleteCredentialsText(), InformationMessage);
    return credentials;
}

// --- Uploads ---

void Upload(const QString& path, const QString& company, Portal portal, const QString& title, const QString& script,
            const QString& kind = {}) {
    if (!QFileInfo(path).isFile()) {
        ShowMessageBox(u"XML Dosyası bulunamadı."_s, InformationMessage);
        return;
    }
    const auto credentials = ReadCredentialsOrWarn(company);
    if (!credentials) return;
    PortalPage page(portal, title, {script}, *credentials);
    page.Set(u"xmlStr", QString::fromUtf8(ReadWholeFile(path)).replace(u'\r', u' ').replace(u'\n', u' '));
    page.Set(u"filePath", path);
    page.Set(u"kind", kind);
    try {
        page.SayfayiAc();
    } catch (const Exception& error) {
        ShowMessageBox(
            u"Dosya SGK'ya gönderilmedi. %1\r\nDosyayı SGK'nın internet sayfasından kendiniz yükleyebilirsiniz: %2"_s
                .arg(error.Message(), path),
            InformationMessage);
    }
}

// --- Fields that the forms for entry and exit share ---

QString TwoDigits(int number) { return QString::number(number).rightJustified(2, u'0'); }

struct EmployeeCard {
    EmployeeCard(const QString& company, const QString& number) {
        card.RecSQL(Sql(u"SELECT * FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2", company, number));
        cardExtension.RecSQL(Sql(u"SELECT * FROM SICILEK WHERE ISYERI = %1 AND SICILNO = %2", company, number));
    }
    TXQuery card{nullptr}, cardExtension{nullptr};
};

void FillAddress(PortalPage& page, const TDataSet& card) {
    // Only databases on an SQL Server have columns for the home address.
    const auto home = [&](QStringView column) { return IsSqlServer() ? Text(card, column) : QString(); };
    const auto nameOf = [&](QStringView select, QStringView column) {
        const std::optional<qint64> id = ParseInt(home(column));
        return id ? ReadText(Sql(select, *id)).value_or(QString()) : QString();
    };
    page.FillField(u"#tx_Bulvar", home(u"EVADRBULVAR"));
    page.FillField(u"tx_Cadde", home(u"EVADRCADDE"));
    page.FillField(u"#tx_Sokak", home(u"EVADRSOKAK"));
    page.FillField(u"tx_Mah", nameOf(u"SELECT SEMT_ISIM FROM SEMT WHERE SEMTID = %1", u"EVSEMT"));
    page.FillField(u"tx_Kapi", home(u"EVADRDISKAPINO"));
    page.FillField(u"tx_Daire", home(u"EVADRICKAPINO"));
    page.FillField(u"#adresIlId", home(u"EVIL"));
    page.FillField(u"adresIlceId", nameOf(u"SELECT ILCE_ISIM FROM ILCE WHERE ILCEID = %1", u"EVILCE"));
    page.FillField(u"tx_Koy", home(u"EVADRKOY"));
    page.FillField(u"tx_PostaKodu", home(u"EVPOSTAKODU"));
}

void FillTelephone(PortalPage& page, QStringView areaField, QStringView numberField, const QString& written) {
    const QString number = written.trimmed().remove(u' ').remove(u'-');
    if (!number.startsWith(u'0') || number.size() <= 10) return page.FillField(numberField, number);
    page.FillField(areaField, number.left(4));
    page.FillField(numberField, number.mid(4, 7));
}

void FillContact(PortalPage& page, const EmployeeCard& employee, QStringView telephone, QStringView mobile) {
    page.FillField(u"tx_Eposta", Text(employee.card, u"EMAIL"));
    FillTelephone(page, u"tx_Tel1alan", telephone, Text(employee.card, u"TEL"));
    FillTelephone(page, u"tx_Tel2alan", mobile, Text(employee.cardExtension, u"CEPTEL"));
    page.FillField(u"cbMeslek", Text(employee.card, u"MESLEGI").trimmed() + u"  "_s);  // with the portal's two blanks
}

// --- The two months of an exit ---

// Fills one of the form's two periods: 1 is the month before the exit, 2 is the month of the exit. Without `figures`
// its fields are emptied.
void FillPeriod(PortalPage& page, int period, YearMonth month, const Employments& employments,
                const std::optional<PremiumMonth>& figures, const QString& documentKind, bool separatesBonus) {
    constexpr QStringView monthNames[] = {u"OCAK",   u"SUBAT",   u"MART",  u"NISAN", u"MAYIS", u"HAZIRAN",
                                          u"TEMMUZ", u"AGUSTOS", u"EYLUL", u"EKIM",  u"KASIM", u"ARALIK"};
    const auto fill = [&](const QString& field, const QString& value) {
        page.FillField(QString(field + QString::number(period)), figures ? value : QString());
    };
    const auto fillDay = [&](const QString& field, const std::optional<Employment>& work,
                             TDateTime Employment::*const day) {
        const TDateTime date = work ? *work.*day : 0;
        fill(field + u"gun"_s, date > 0 ? QString::number(DecodeDate(date).day) : QString());
        fill(field + u"ay"_s, date > 0 ? QString::number(month.month) : QString());
    };
    const PremiumMonth earned = figures.value_or(PremiumMonth());
    const double bonus = RoundAmount(earned.total - earned.wage);
    fill(u"yil"_s, QString::number(month.year));
    if (figures) fill(u"ay"_s, monthNames[month.month - 1].toString());
    fill(u"belgetur"_s, documentKind);
    fill(u"gun"_s, QString::number(RoundHalfEven(earned.days)));
    fill(u"heu"_s, FloatToText(RoundAmount(separatesBonus ? earned.wage : earned.total)));
    fill(u"prim_ikrm"_s, separatesBonus && bonus > 0 ? FloatToText(bonus) : QString());
    fillDay(u"isegiris"_s, employments.LastEntryIn(month), &Employment::entry);
    fillDay(u"istencik"_s, employments.LastExitIn(month), &Employment::exit);

    const QString second = period == 2 ? u"2"_s : QString();
    const bool hasCount = separatesBonus && earned.missing.days > 0;
    page.FillField(QString(u"eksikgunsayisi"_s + second), hasCount ? FloatToText(earned.missing.days) : QString());
    page.FillField(QString(u"eksikgunnedeni"_s + second), earned.missing.reason);
}

}  // namespace

void SgkOnline::EBildirgeGonder(const QString& filePath, const QString& isyeri) {
    Upload(filePath, isyeri, Portal::Declarations, u"EBİLDİRGE (%1)"_s.arg(isyeri), u"declaration_upload.js"_s);
}

void SgkOnline::TopluGirCikXmlGonder(const QString& filePath, const QString& isyeri, bool giris) {
    Upload(filePath, isyeri, Portal::Registrations, u"EBİLDİRGE"_s, u"employment_upload.js"_s,
           giris ? u"entry"_s : u"exit"_s);
}

void SgkOnline::BildirgeHtmlOlustur(const QString& sicilNo) {
    const auto credentials = ReadCredentialsOrWarn(CurrentCompany());
    if (!credentials) return;
    const EmployeeCard employee(CurrentCompany(), sicilNo);
    const TDataSet& card = employee.card;
    PortalPage page(Portal::Registrations, u"Sigortalı İşe Giriş Bildirgesi"_s,
                    {u"registration.js"_s, u"entry_form.js"_s}, *credentials);
    page.Set(u"tckno", IdentityNumberOf(card));

    const auto [year, month, day] = DecodeDate(card.FieldByName(u"GIRISTAR")->AsDateTime());
    page.FillField(u"tx_TekIsGirTarGG", TwoDigits(day));
    page.FillField(u"tx_TekIsGirTarAA", TwoDigits(month));
    page.FillField(u"tx_TekIsGirTarYY", QString::number(year));
    if (const char status = Letter(card, u"SSK_DURUM", ' '); status == 'N' || InsuranceKind(status) != 0)
        page.FillField(u"#sigtur", QString::number(InsuranceKind(status)));
    page.FillField(u"cmb_Ozurkod", YesOrNoLetter(Count(card, u"SAKATLIK_DRC") != 0));
    page.FillField(u"cmb_eskiHukumlu", YesOrNoLetter(Count(employee.cardExtension, u"B_YEDEK1") != 0));
    page.FillField(u"#30gundenaz", YesOrNoLetter(Text(employee.cardExtension, u"C_YEDEK1") != u"F"));
    FillAddress(page, card);
    page.FillField(u"cmb_Ulke", u"TC"_s);
    FillContact(page, employee, u"tx_Tel1", u"tx_Tel2");
    page.FillField(u"cbgorev", WorkerDutyCode.toString());
    page.SayfayiAc();
}

void SgkOnline::CikisBildirgeHazirla(const QString& sicilNo) {
    const auto credentials = ReadCredentialsOrWarn(CurrentCompany());
    if (!credentials) return;
    const EmployeeMonth now = CompanyMonth::Current().Employee(sicilNo), before = now.Shifted(-1);
    const Employments employments = Employments::Of(now);
    const auto left = employments.LastExitIn(now);
    if (!left) return;
    const MonthResults month(now);
    const std::optional<PremiumMonth> figures = CalculatePremiumMonth(month, sicilNo, WageRule::OfPortal);
    if (!figures) return;

    const EmployeeCard employee(now.company, sicilNo);
    PortalPage page(Portal::Registrations, u"İŞTEN AYRILIŞ BİLDİRGESİ"_s,
                    {u"registration.js"_s, u"exit_choices.js"_s, u"exit_form.js"_s}, *credentials);
    page.Set(u"tckno", IdentityNumberOf(employee.card));
    page.Set(u"exitDay", TwoDigits(DecodeDate(left->exit).day));
    page.Set(u"exitMonth", TwoDigits(now.month));
    page.Set(u"exitYear", QString::number(now.year));
    FillAddress(page, employee.card);
    FillContact(page, employee, u"tx_Tel", u"tx_Cep");

    const bool separatesBonus = TK5510M80::DoGetIsK5510M80After062010(now.year, now.month);
    FillPeriod(page, 1, before, employments, ReadClosedPremiumMonth(before), DocumentKindOf(before), separatesBonus);
    FillPeriod(page, 2, now, employments, figures, DocumentKindOf(now), separatesBonus);
    const WorkplaceNumber workplace(month.Row());
    page.FillField(u"tx_csgb_S", workplace.sector);
    page.FillField(u"tx_csgb_Meslek", workplace.trade);
    page.FillField(u"tx_csgb_DosyaNo", workplace.file);
    page.FillField(u"tx_csgb_Il", TwoDigits(workplace.province.toInt()));  // stored with three digits
    page.FillField(u"txtnedenKodu", left->reasonCode);
    page.SayfayiAc();
}
