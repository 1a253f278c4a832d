#include "module/sgk_online/premium/premium_employees.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/payroll_settings.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/premium/law_codes.h"

namespace {

Raw OrElse(const QString& column, QStringView empty) {
    return {Sql(u"%1(%2, %3)", Raw(GetIsNullFunc()), Raw(column), empty)};
}

QString DocumentKindCondition(const PremiumOptions& options) {
    const Raw column{options.work == WorkKind::Notional ? u"TASARRUFNO"_s : u"SSKBELGE"_s};
    const QString& kind = options.documentKind;
    if (kind.isEmpty()) return Sql(u"%1 IS NOT NULL", column);
    if (kind == u"01") return Sql(u"(%1 = '01' OR SSKBELGE IS NULL)", column);
    // War veterans and those disabled in the fight against terror.
    if (kind == u"24") return u"SSKBELGE = '24' AND I_YEDEK1 = 'E'"_s;
    return Sql(u"%1 = %2", column, kind);
}

// With and without the leading zero.
QStringList Spellings(const std::vector<QStringView>& laws) {
    QStringList codes;
    for (const QStringView law : laws) {
        codes.append(law.toString());
        if (law.startsWith(u'0') && law != NoLaw) codes.append(law.mid(1).toString());
    }
    return codes;
}

// Some documents also have what other laws leave of a month. Whether they leave anything, only its calculation tells.
QString LawCondition(const PremiumOptions& options) {
    const QString law = PaddedLaw(options.KanunNo);
    std::vector<QStringView> laws = {law};
    if (const int year = ServiceYearOfLaw(law); year > 1) laws.push_back(ServiceYearLaws[year - 2]);
    if (IsDisabilityLaw(law)) laws.push_back(ResearchLaw);
    if (IsLawAmong(law, {FivePointsLaw, NoLaw})) {
        laws.insert(laws.end(), {ResearchLaw, Law5921, Law6111});
        laws.insert(laws.end(), std::begin(ServiceYearLaws), std::end(ServiceYearLaws));
    }
    return Sql(u"%1 IN (%2)", OrElse(u"SSKKANUN"_s, NoLaw), Spellings(laws));
}

QString DocumentCondition(const PremiumOptions& options) {
    return u" AND "_s + DocumentKindCondition(options) + u" AND "_s + LawCondition(options);
}

QString OrderOf(const PremiumOptions& options) {
    const QString documents = options.prints      ? u"E.ISYERI, "_s
                              : options.cumulates ? u"BELGE, KANUN, E.ISYERI, "_s
                                                  : u"E.ISYERI, BELGE, KANUN, "_s;
    return documents + ChosenOrder(options.sorting);
}

}  // namespace

QString PremiumSelectionSql(const PremiumOptions& options) {
    // A difference payroll is also for those who have left since, and have no current month.
    QString sql =
        Sql(u"SELECT ISYERI, SICILNO, YIL, AY, ADI, SOYADI, ILKSOYADI, SSKNO, SSKDURUM, BUNYE_GIRTAR, GIRISTARIHI, "
            "CINSIYETI, EMEKLINO, TCKIMLIK, I_YEDEK1, SAKATLIKDERECE, MESLEGI, %1 TASARRUFNO, %2 BELGE, %3 KANUN "
            "FROM %4 SICILAYOTR WHERE 1=1",
            OrElse(u"TASARRUFNO"_s, u"01"), OrElse(u"SSKBELGE"_s, u"01"), OrElse(u"SSKKANUN"_s, NoLaw),
            Raw(options.isDifference ? u"SICILAYOTR"_s : u"SICILAYOTRBORDRO"_s));
    if (options.cumulates && !options.taxNumberOf.isEmpty())
        sql +=
            Sql(u" AND ISYERI IN (SELECT SIR.ISYERI FROM SIRKET SIR, SIRKET VKN WHERE SIR.V_HESAPNO = VKN.V_HESAPNO "
                "AND VKN.ISYERI = %1)",
                options.taxNumberOf);
    if (options.prints && !options.isDifference) sql += DocumentCondition(options);
    return sql;
}

QString PremiumEmployeesSql(const PremiumOptions& options, const QString& selection) {
    // A difference belongs to the documents of its own month, whatever the employee's are by now.
    const QString condition = !options.isDifference ? u" AND E.YIL = M.YIL AND E.AY = M.AY"_s
                              : options.prints      ? DocumentCondition(options)
                                                    : QString();
    return Sql(
        u"SELECT M.*, E.ADI, E.SOYADI, E.ILKSOYADI, E.SSKNO, COALESCE(M.SSK_DURUM, E.SSKDURUM) SSKDURUM, "
        "E.BUNYE_GIRTAR, E.GIRISTARIHI, E.CINSIYETI, E.TCKIMLIK, E.I_YEDEK1 TERORLEMUCADELE, E.SAKATLIKDERECE, "
        "E.MESLEGI, E.TASARRUFNO, COALESCE(M.SSKBELGE, E.BELGE) BELGE, COALESCE(M.SSKKANUN, E.KANUN) KANUN "
        "FROM (%1) E JOIN SICILAY M ON M.ISYERI = E.ISYERI AND M.SICILNO = E.SICILNO "
        "JOIN HESAP H ON H.ISYERI = M.ISYERI AND H.HESAPKODU = M.HESAPKODU AND H.YIL = M.YIL AND H.AY = M.AY AND "
        "H.AYICI = 0 WHERE M.YIL = %2 AND M.AY = %3 AND M.AYICI = 0 AND H.SSK = 'E'%4 ORDER BY %5",
        Raw(selection), options.month.year, options.month.month, Raw(condition), Raw(OrderOf(options)));
}

char LetterOf(WorkKind work) { return "EIAH"[int(work)]; }

QStringList PremiumDocumentKinds() {
    return {u"01 - Hizmet Akdi İle Tüm Sigorta Kollarına Tabi Çalışanlar"_s,
            u"02 - Sosyal Güvenlik Destek Primine Tabi Çalışanlar"_s,
            u"03 - 3 Nolu Belge"_s,
            u"04 - Yer Altında Sürekli Çalışanlar"_s,
            u"05 - Yer Altında Gruplu Çalışanlar"_s,
            u"06 - Yer Üstü Gruplu Çalışanlar"_s,
            u"07 - Aday Çırak, Çırak ve Mesleki Eğitim Gören Öğrenciler"_s,
            u"09 - 9 Nolu Belge"_s,
            u"10 - 10 Nolu Belge"_s,
            u"11 - 11 Nolu Belge"_s,
            u"12 - Geçici 20. Maddeye Tabi Olanlar"_s,
            u"13 - Tüm Sigorta Kollarına Tabi Olup İşsizlik Primi Kesilmeyenler"_s,
            u"14 - Libya'da Çalışanlar"_s,
            u"15 - 15 Nolu Belge"_s,
            u"16 - 16 Nolu Belge"_s,
            u"17 - 17 Nolu Belge"_s,
            u"18 - 18 Nolu Belge"_s,
            u"19 - Ceza İnfaz Kurumlarında Çalıştırılan Hükümlü ve Tutuklular"_s,
            u"20 - İstisna Akdiyle Almanya'ya Götürülen Türk İşçiler"_s,
            u"21 - Sözleşmesiz Ülkelere Götürülerek Çalıştırılan Türk İşçiler"_s,
            u"22 - Staja Tabi Tutulan Öğrenciler"_s,
            u"23 - Harp ve Vazife Malulleri: Kısa Vadeli Sigorta Kolları"_s,
            u"24 - Harp ve Vazife Malulleri: Kısa ve Uzun Vadeli Sigorta Kolları"_s,
            u"25 - Türkiye İş Kurumu Eğitimlerine Katılan Kursiyerler"_s,
            u"26 - 26 Nolu Belge"_s,
            u"27 - 27 Nolu Belge"_s,
            u"28 - 4046 Sayılı Kanuna Göre İş Kaybı Tazminatı Alanlar"_s,
            u"29 - Tüm Sigorta Kolları, 60 Gün Fiili Hizmet Süresi Zammı"_s,
            u"30 - İşsizlik Sigortası Hariç, 60 Gün Fiili Hizmet Süresi Zammı"_s,
            u"31 - Harp ve Vazife Malulleri, 60 Gün Fiili Hizmet Süresi Zammı"_s,
            u"32 - Tüm Sigorta Kolları, 90 Gün Fiili Hizmet Süresi Zammı"_s,
            u"33 - İşsizlik Sigortası Hariç, 90 Gün Fiili Hizmet Süresi Zammı"_s,
            u"34 - Harp ve Vazife Malulleri, 90 Gün Fiili Hizmet Süresi Zammı"_s,
            u"35 - Tüm Sigorta Kolları, 180 Gün Fiili Hizmet Süresi Zammı"_s,
            u"36 - İşsizlik Sigortası Hariç, 180 Gün Fiili Hizmet Süresi Zammı"_s,
            u"37 - Harp ve Vazife Malulleri, 180 Gün Fiili Hizmet Süresi Zammı"_s,
            u"38 - 38 Nolu Belge"_s,
            u"39 - Birleşik Krallık ve İsviçre: Uzun Vadeli Kolları İstemeyenler"_s,
            u"40 - 40 Nolu Belge"_s,
            u"41 - Kamu İdarelerinde İş Akdi Askıda Olanlar"_s,
            u"42 - Bakmakla Yükümlü Olunmayan Çırak ve Mesleki Eğitim Öğrencileri"_s,
            u"43 - Bakmakla Yükümlü Olunmayan Stajyer ve Kısmi Zamanlı Öğrenciler"_s};
}
