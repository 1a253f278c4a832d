

/*
 * Compares the salary files of WriteSalaryFile with expected content, line by line for text
 * layouts and cell by cell for spreadsheets. A test adjusts cards, amounts or the fixture's
 * `info`, picks a layout by its index and reads the written file back through TextOf or SheetOf.
 * `info` keeps its changes until the test ends, so the order of steps within a test matters. The
 * later tests cover payments left out of the file, shortened codes, record widths under unusual
 * texts, and failures that must leave no file behind.
 */
#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "module/banks/formats/bank_text_file_manager.h"
#include "module/banks/formats/citibank_cipher.h"
#include "module/banks/runs/salary_file.h"
#include "module/banks/tests/bank_desktop.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/full_disk.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The values are indexes for GetBankByIndex, so they must follow the order of the registry.
// NewerVersionsOfferMoreLayouts confirms this by name for TebFreeZone at 23 and Teb at 24. Indexes
// 8 and 9 have no name here; the loop in LongOrUnusualTextsKeepRecordWidth still reaches them.
enum Layout {
    Halkbank,
    Hsbc,
    IsBankasi,
    IsBankasiSheet,
    Sekerbank,
    YapiKredi,
    Ziraat,
    HsbcOnline,
    YapiKrediFreeZone = 10,
    IsBankasiFreeZone,
    Ing,
    Akbank,
    AkbankFx,
    Citibank,
    Denizbank,
    Finansbank,
    FinansbankSheet,
    Fortis,
    Garanti,
    GarantiFx,
    IsBankasiIban,
    TebFreeZone,
    Teb,
    Vakifbank,
    VakifbankSheet,
    GarantiSheet,
    IsBankasi2,
    IsBankasi3,
};

const QString FirmIban = u"TR330006100519786457841326"_s;
const QString HerIban = u"TR110099900000000000001001"_s;

class Layouts : public BankDesktop {
protected:
    Layouts() { Company->SetTamSayiParaBr(u"TL"_s); }

    // Pays company 01 in the order of the personnel numbers, so 1001 comes before 1002 in the
    // file. The order gets its own copy of `info`, so nothing the writer calculates there reaches
    // the next call in the same test.
    SalaryFile Write(int layout) {
        TXQuery employees(nullptr);
        employees.SQL()->SetText(u"SELECT ISYERI, SICILNO FROM SICIL WHERE ISYERI='01' ORDER BY SICILNO"_s);
        return WriteSalaryFile(registry.GetBankByIndex(layout), {.employees = employees, .info = info});
    }
    QString TextOf(int layout) { return Content(Write(layout).path); }
    void ExpectFileLines(int layout, QStringList lines) {
        lines.replaceInStrings(u"FIRM"_s, FirmIban).replaceInStrings(u"HERS"_s, HerIban);
        EXPECT_EQ(TextOf(layout), Records(lines)) << "layout " << layout;
    }
    // At the rate 32.5, 17002.12 lira are 523.1421 and are paid as 523.14 dollars, while 20500.50
    // are 630.7846 and are paid as 630.78.
    void PayInDollars() {
        info.Kur = 32.5;
        info.DovAdi = u"USD"_s;
        info.ZelvarDovSira = 1;
    }
    // Gives each row as its first ten cells joined by bars, without the bars at the end. An empty
    // cell in the middle stays visible, as in "A||C", and a row of empty cells becomes an empty
    // text. Sets info.DosyaAdi, so files written later in the same test also go to maas.xlsx.
    QStringList SheetOf(int layout) {
        info.DosyaAdi = folder.filePath(u"maas.xlsx"_s);
        Workbook book;
        ReadWorkbook(Write(layout).path, book);
        const Worksheet& sheet = book.Sheet(0);
        QStringList rows;
        for (int row = 0; row < sheet.Count(Axis::Rows); ++row) {
            QStringList cells;
            for (int column = 0; column < 10; ++column) cells.append(sheet.Value({row, column}).AsText().trimmed());
            rows.append(cells.join(u'|').remove(QRegularExpression(uR"(\|+$)"_s)));
        }
        return rows.replaceInStrings(FirmIban, u"FIRM"_s).replaceInStrings(HerIban, u"HERS"_s);
    }
    static QStringList LeftOutLines(const SalaryFile& file) {
        QStringList lines;
        for (const LeftOutPayment& payment : file.leftOut) lines.append(payment.employee + u' ' + payment.why);
        return lines;
    }

    // Stands one day before GondermeTar and two before OdemeTarihi, so a record shows which date
    // went into it. The Ziraat header, for example, has 2606291405 from the clock, then 20260630
    // and 20260701.
    const FrozenClock clock{EncodeDate(2026, 6, 29) + EncodeTime(14, 5, 7, 89)};
    TBankTextFileManager registry;
    TInfo info{.BankaKodu = u"046"_s,
               .FirmaKodu = u"56789"_s,
               .FirmaSubeKodu = u"1234"_s,
               .FirmaHesapKodu = u"9876543"_s,
               .FirmaIBAN = FirmIban,
               .FirmaEkHesapKodu = u"55"_s,
               .FirmaAdresi = u"SANAYİ 12"_s,
               .FirmaIlKodu = u"34"_s,
               .OdemeTuru = u"M"_s,
               .BankaAciklama = u"HAZİRAN MAAŞI"_s,
               .Unvan = u"ÖRNEK GIDA A.Ş."_s,
               .Referans = u"REF"_s,
               .BordroNo = u"7"_s,
               .BankaSifresi = u"gizli123"_s,
               .DosyaAdi = folder.filePath(u"maas.txt"_s),
               .UygulamaAdi = u"BORDRO"_s,
               .GondermeTar = EncodeDate(2026, 6, 30),
               .OdemeTarihi = EncodeDate(2026, 7, 1) + EncodeTime(9, 30, 0),
               .OdemeSaati = EncodeDate(2026, 7, 1) + EncodeTime(9, 30, 0),
               .SimdikiAy = 6};
};

// A new manager is made after each version change, so no list from an earlier version is reused.
// The 30 entries at 7.0.2 are what the last index, 29 for IsBankasi3, needs; at 7.0.1 there are
// three fewer.
TEST_F(Layouts, NewerVersionsOfferMoreLayouts) {
    const auto offeredBy = [&](int major, int minor, int release) {
        Company->OnayliVer().SetMajor(major);
        Company->OnayliVer().SetMinor(minor);
        Company->OnayliVer().SetRelease(release);
        return TBankTextFileManager().BankList();
    };
    EXPECT_EQ(offeredBy(4, 0, 13).size(), 13);
    EXPECT_EQ(offeredBy(7, 0, 2).size(), 30);
    EXPECT_EQ(offeredBy(7, 0, 1).size(), 27);
    EXPECT_THAT(offeredBy(4, 0, 14).mid(23, 2), ElementsAre(u"IBAN - TEB (Serbest Bölge)"_s, u"IBAN - TEB"_s));
}

// The layouts write the same amount in different ways: 20500.5 is 20500.50 in IsBankasi, 20500,5
// in IsBankasiIban and 2050050 in IsBankasiFreeZone. The zeros make up for a shorter text, as
// {7}17002,12 and {8}20500,5 are both 15 characters long.
TEST_F(Layouts, IsBankasiFilesHaveExactRecords) {
    ExpectFileLines(IsBankasi, {u"1061234000000056789ÖRNEK GIDA A.Ş.<45>TRYF"_s,
                                u"2H01440123456 000000017002.12ALİ DEMİR<55>HAZİRAN MAAŞI<125>"_s,
                                u"2H01447654321 000000020500.50AYŞE YILMAZ<55>HAZİRAN MAAŞI<125>"_s,
                                u"3000000000000000002000000037502.62"_s});
    // Content has already decoded the file, so this looks at the bytes themselves: 0xD6 and 0xDE
    // are Ö and Ş in the Turkish code page. The firm's name follows 19 characters of codes.
    EXPECT_EQ(ReadWholeFile(info.DosyaAdi).mid(19, 15), "\xD6RNEK GIDA A.\xDE.");
    // 1001 has no IBAN, so his record is filled with blanks to position 152, which is also where
    // the 26 characters of HERS from position 127 end.
    ExpectFileLines(IsBankasiIban,
                    {u"1061234000000056789ÖRNEK GIDA A.Ş.<45>TRYFFIRM"_s,
                     u"2H01440123456 {7}17002,12ALİ DEMİR<55>HAZİRAN MAAŞI<153>"_s,
                     u"2H01447654321 {8}20500,5AYŞE YILMAZ<55>HAZİRAN MAAŞI<127>HERS"_s, u"3{17}2{7}37502,62"_s});
    // Positions 14 to 39 are for the IBAN. IsBankasi2 repeats the account number there for 1001,
    // who has no IBAN, while IsBankasi3 leaves the field blank.
    ExpectFileLines(IsBankasi2, {u"B01234TRY0107202698765430930M"_s,
                                 u"D00144123456 123456<40>{7}17002.12ALİ DEMİR<80>HAZİRAN MAAŞI<150>12345678901"_s,
                                 u"D001447654321HERS{7}20500.50AYŞE YILMAZ<80>HAZİRAN MAAŞI<150>10987654321"_s,
                                 u"T00002{7}37502.62"_s});
    ExpectFileLines(IsBankasi3,
                    {u"BFIRMTRY010720260930MÖRNEK GIDA A.Ş.<69>{7}56789034SANAYİ 12<284>"_s,
                     u"D00144123456<40>{7}17002.12ALİ DEMİR<80>HAZİRAN MAAŞI<110>12345678901CFIRINCI<172>01092015"_s,
                     u"D001447654321HERS{7}20500.50AYŞE YILMAZ<80>HAZİRAN MAAŞI<110>10987654321CFIRINCI<172>01092015"_s,
                     u"T00002{7}37502.62"_s});
    ExpectFileLines(
        IsBankasiFreeZone,
        {u"105123456789<20>ÖRNEK GIDA A.Ş.<45>TRLR<251>"_s, u"2H123456{6}{11}1700212ALİ DEMİR<58>HAZİRAN MAAŞI<128>"_s,
         u"2H7654321{5}{11}2050050AYŞE YILMAZ<58>HAZİRAN MAAŞI<128>"_s, u"3{17}2{11}3750262<251>"_s});
}

TEST_F(Layouts, AkbankAndGarantiFilesHaveExactRecords) {
    ExpectFileLines(Akbank, {u"005678902607010{7}FIRM00062026<68>{8}375026200002<150>"_s,
                             u"0056789126070100144888{20}123456<57>12345678901{8}170021200000<146>1001"_s,
                             u"005678912607010{7}HERS<57>10987654321{8}205005000000<146>1002"_s});
    ExpectFileLines(Garanti, {u"H000056789012349876543TL MHAZİRAN MAAŞI<65>"_s,
                              u"D0000000144{13}123456<57>ALİ DEMİR<87>12345678901<108>20260701{8}17002.12"
                              "ALİ DEMİR HAZİRAN MAAŞI<170>ALİ DEMİR HAZİRAN MAAŞI<208>"_s,
                              u"D0000000144{12}7654321HERSAYŞE YILMAZ<87>10987654321<108>20260701{8}20500.50"
                              "AYŞE YILMAZ HAZİRAN MAAŞI<170>AYŞE YILMAZ HAZİRAN MAAŞI<208>"_s,
                              u"T00002{10}37502.62"_s});

    // The payments are 523.14 and 630.78 dollars. The total must be their sum, 1153.92, although the total in lira
    // divided by the rate is 1153.93.
    PayInDollars();
    info.FirmaIBAN.clear();
    ExpectFileLines(AkbankFx, {u"0056789026070101234001{19}987654300062026<68>{9}11539200002<150>"_s,
                               u"0056789126070100144001{20}123456<57>12345678901{10}5231400000<146>1001"_s,
                               u"005678912607010{7}HERS<57>10987654321{10}6307800000<146>1002"_s});
    ExpectFileLines(GarantiFx, {u"H000056789012349876543USDMHAZİRAN MAAŞI<65>"_s,
                                u"D0000000144{13}123456<57>ALİ DEMİR<87>12345678901<108>20260701{10}523.14"
                                "ALİ DEMİR HAZİRAN MAAŞI<170>ALİ DEMİR HAZİRAN MAAŞI<208>"_s,
                                u"D0000000144{12}7654321HERSAYŞE YILMAZ<87>10987654321<108>20260701{10}630.78"
                                "AYŞE YILMAZ HAZİRAN MAAŞI<170>AYŞE YILMAZ HAZİRAN MAAŞI<208>"_s,
                                u"T00002{11}1153.92"_s});
    info.ZelvarDovSira = 2;  // a currency for which Akbank has no code
    // The total is 37502.62 lira again, so without a code the amounts are not divided by the rate,
    // which is still 32.5.
    EXPECT_EQ(TextOf(AkbankFx).mid(67, 15), u"000000003750262"_s);
}

TEST_F(Layouts, TebAndDenizbankFilesHaveExactRecords) {
    info.DosyaAdi = folder.path();
    ExpectFileLines(Teb, {u"H120260629003200000{3}56789FIRM202607010930"_s,
                          u"D00320014400123456TL {12}17002.12HAZİRAN MAAŞI<102>REF<122>ALİ DEMİR<182>"_s,
                          u"D00320014407654321TL {12}20500.50HAZİRAN MAAŞI<102>REF<122>AYŞE YILMAZ<182>HERS"_s,
                          u"T{11}2{12}37502.62"_s});
    PayInDollars();
    // The file name takes a piece of this title. Its first eight characters are "../A/B Ş", and
    // the name expected below has "AB Ş" left of them, so the dots and slashes of a title do not
    // become part of the path.
    info.Unvan = u"../A/B ŞTİ"_s;
    // Her IBAN takes the place of the account number with eight digits, so her record is 26 - 8 =
    // 18 characters longer than that of 1001, and the texts behind it start at 120 instead of 102.
    ExpectFileLines(
        TebFreeZone,
        {u"H120260629003205678{8}FIRM202607010930"_s,
         u"D00320014400123456USD{14}523.14HAZİRAN MAAŞI<102>REF<122>ALİ DEMİR<172>MODA CAD. 5<222>2165550101"_s,
         u"D003200000HERSUSD{14}630.78HAZİRAN MAAŞI<120>REF<140>AYŞE YILMAZ<190>MODA CAD. 5<240>2165550101"_s,
         u"T{11}2{13}1153.92"_s});
    EXPECT_THAT(Files(), ElementsAre(u"MA0629140508G098765431234ÖRNEK GI$.TXT"_s, u"MA062914G098765431234AB Ş$.TXT"_s));

    info.DosyaAdi = folder.filePath(u"maas.txt"_s);
    ExpectFileLines(Denizbank,
                    {u"H202606300134<31>20260701FIRM"_s,
                     u"D0134001440012345600000<29>{10}17002.12TRYHAZİRAN MAAŞI<110>ALİ DEMİR<160>MOSREF<190>"
                     "111222333412345678901{12}"_s,
                     u"DHERS {10}20500.50TRYHAZİRAN MAAŞI<110>AYŞE YILMAZ<160>MOSREF<190>111222333410987654321{12}"_s,
                     u"T00002{10}37502.62"_s});

    // With no IBAN of the firm, the headers must identify its account by other numbers: Denizbank
    // writes the branch 1234 and the account 09876543, and puts 26 zeros where the IBAN was.
    info.FirmaIBAN.clear();
    EXPECT_TRUE(TextOf(Denizbank).startsWith(Records({u"H2026063001341234098765430005520260701{26}"_s})));
    EXPECT_TRUE(TextOf(Teb).startsWith(Records({u"H1202606290032012340005678909876543202607010930"_s})));
    EXPECT_TRUE(TextOf(TebFreeZone).startsWith(Records({u"H1202606290032056780000123409876543202607010930"_s})));
}

TEST_F(Layouts, FilesOfOtherBanksHaveExactRecords) {
    ExpectFileLines(
        Halkbank,
        {u"2026070156789   12349876543 0144123456  00017002.1212345678901ALİ DEMİR<88>HAZİRAN MAAŞI<138>"_s,
         u"2026070156789   12349876543 01447654321 00020500.5010987654321AYŞE YILMAZ<88>HAZİRAN MAAŞI<138>"_s});
    ExpectFileLines(Hsbc,
                    {u"1239876543<16>144123456<31>30062026ALİ DEMİR<74>{7}17002.12HAZİRAN MAAŞI<119>12345678901"_s,
                     u"1239876543<16>1447654321<31>30062026AYŞE YILMAZ<74>{7}20500.50HAZİRAN MAAŞI<119>10987654321"_s});
    ExpectFileLines(YapiKredi, {u"56789<11>01072026MTRL"_s, u"0012345612345678901ALİ<32>DEMİR<45>1001<54>{7}17002.12"_s,
                                u"0765432110987654321AYŞE<32>YILMAZ<45>1002<54>{7}20500.50"_s});
    ExpectFileLines(Ziraat, {u"H{7}567891326007260629140520260630202607012REF<148>"_s,
                             u"DH0144{9}123456{10}17002,12ALİ<90>DEMİR<140>HAZİRAN MAAŞI<266>"_s,
                             u"DH0144{8}7654321{10}20500,50AYŞE<90>YILMAZ<140>HAZİRAN MAAŞI<240>HERS"_s,
                             u"T0000002000000000037502,62"_s});
    ExpectFileLines(Ing, {u"123456<21>ALİ DEMİR<81>{12}17002,12"_s, u"7654321<21>AYŞE YILMAZ<81>{13}20500,5"_s});
    // 1001 has no IBAN and is missing here, so the file holds 1002 alone and the total is
    // 20500.50. FinansbankSheet leaves him out too.
    ExpectFileLines(Finansbank,
                    {u"START-OF-FILE00056789000007000001"_s, u"M20260701FIRM{39}20500.50ÖRNEK GIDA A.Ş.<133>"_s,
                     u"M20260701TR{24}HERS{13}20500.50AYŞE YILMAZ<133>"_s, u"END-OF-FILE"_s});
    ExpectFileLines(
        Fortis,
        {u"00000123  gizli123    7    BORDRO260701<128>"_s, u"0000120<16>9876543<36>55<48>ÖRNEK GIDA A.Ş.<127>"_s,
         u"0000121<17>123456{8}1700212260701<56>HAZİRAN MAAŞI14499<127>"_s,
         u"0000121<16>7654321{8}2050050260701<56>HAZİRAN MAAŞI14499HERS<127>"_s, u"99999{8}37502620000500002<127>"_s});
    ExpectFileLines(Vakifbank,
                    {u"14456{11}123456{8}100106{10}17002.12M<82>"_s, u"14456{10}7654321{8}100206{10}20500.50MHERS"_s});
    info.OdemeTarihi = EncodeDate(2026, 3, 15);
    // A payment on 15 March is expected with 14 March in the Sekerbank records, the day before,
    // while YapiKrediFreeZone below writes 15 March itself.
    ExpectFileLines(Sekerbank, {u"1001<11>{7}17002.1214032026"_s, u"1002<11>{7}20500.5014032026"_s});
    PayInDollars();
    // The record has room for three accounts of 11 digits: four for the branch, then the account
    // number with its first digit moved to the end and the rest filled to six. So 123456 at branch
    // 0144 becomes 0144, 023456 and 1, and {22} stands for the two accounts that are not there.
    ExpectFileLines(YapiKrediFreeZone, {u"56781234987654315032026MUSD"_s, u"01440234561{22}{10}52314{5}<84>"_s,
                                        u"01446543217{22}{10}63078{5}<84>"_s});
}

TEST_F(Layouts, CitibankFileNeedsCipherOfBank) {
    EXPECT_THROW(Write(Citibank), EZelvarWarning);
    OfferedLibrary component(CitibankCipherLibrary.toString());
    // The cipher reads the finished records, so this failure comes late, and the file written
    // until then must be removed.
    component.Export<CitibankCipher>(CitibankCipherExport, [](QString, QString) -> QString { throw Exception({}); });
    EXPECT_THROW(Write(Citibank), Exception);
    EXPECT_THAT(Files(), IsEmpty());

    OfferedLibrary working(CitibankCipherLibrary.toString());
    // This cipher counts the line breaks it finds in the file. The 2 at the end of the expected
    // text therefore shows that both records were in the file before the call, and that the result
    // was appended behind them.
    working.Export<CitibankCipher>(CitibankCipherExport, [](QString password, QString path) -> QString {
        return password + QString::number(ReadWholeFile(path).count('\n'));
    });
    // # separates the fields of this layout, so one inside a name must become a blank, or the
    // later fields would shift. Turkish letters change as well: DE#MİR is expected as DE MIR.
    UpdateCard(1001, u"SOYADI='DE#MİR'"_s);
    const auto line = [](const QString& amount, const QString& payee, const QString& name, const QString& account) {
        // {10} is left for Records to expand. `payee` is the IBAN or, without one, the account
        // number filled to ten digits, while `account` is the filled number in both cases.
        return QString(u"#TR#BKT#20260701#####TRY#{10}"_s + amount + u"##"_s + FirmIban + QString(32, u'#') + payee +
                       u'#' + name + u"##"_s + QString(35, u' ') + u'#' + QString(35, u' ') + QString(24, u'#') + name +
                       u'#' + account + u"/SALARY###830"_s);
    };
    EXPECT_EQ(TextOf(Citibank), QString(Records({line(u"17002.12"_s, u"0000123456"_s, u"ALI DE MIR"_s, u"0000123456"_s),
                                                 line(u"20500.50"_s, HerIban, u"AYSE YILMAZ"_s, u"0007654321"_s)}) +
                                        u"gizli1232"_s));
}

// Excel stores 1 July 2026 as 46204 and 1 September 2015 as 42248.
TEST_F(Layouts, SpreadsheetsHaveExactCells) {
    EXPECT_THAT(SheetOf(FinansbankSheet),
                ElementsAre(u"Ödeme Tipi|Ödeme Tarihi|Firma IBAN|Toplam Tutar|Firma Ünvanı"_s,
                            u"M|46204|FIRM|20500,5|ÖRNEK GIDA A.Ş."_s, u""_s,
                            u"Ödeme Tipi|Ödeme Tarihi|Personel IBAN|Tutar|Personel Ad\\Soyad|TCKN"_s,
                            u"M|46204|HERS|20500,5|AYŞE YILMAZ|10987654321"_s));
    EXPECT_THAT(
        SheetOf(IsBankasiSheet),
        ElementsAre(
            u"TOPLAM TUTAR|37502,62||||DÖVİZ KODU|TRY|İŞYERİ ADRESİ|SANAYİ 12"_s,
            u"FİRMA MÜŞTERİ NO|56789||||VADE TARİHİ|46204|İŞYERİNİN BULUNDUĞU İL KODU|034"_s,
            u"FİRMA ADI|ÖRNEK GIDA A.Ş.||||DOSYA TİPİ|MAAŞ"_s, u"FİRMA IBAN NO|FIRM||||ÖDEME SAATİ|09:30"_s,
            u"ADI - SOYADI|ŞUBE|HESAP|IBAN NO|ÖDENECEK TUTAR|AÇIKLAMA|ALICI TCKN|İŞYERİ SAHİBİ/ÇALIŞANI|MESLEK|"
            "İŞE BAŞLAMA TARİHİ"_s,
            u"ALİ DEMİR|0144|123456||17002,12|HAZİRAN MAAŞI|12345678901|İşyeri Çalışanı|FIRINCI|42248"_s,
            u"AYŞE YILMAZ|0144|7654321|HERS|20500,5|HAZİRAN MAAŞI|10987654321|İşyeri Çalışanı|FIRINCI|42248"_s));
    EXPECT_EQ(SheetOf(GarantiSheet),
              (QStringList{u"Kurum Kodu|56789"_s, u"Şube Kodu|1234"_s, u"Hesap|9876543"_s, u"Toplam Adet|2"_s,
                           u"Toplam Tutar|37502,62"_s, u"Döviz Kodu|TL"_s, u"Ödeme Tarihi|46204"_s, u"Ödeme Tipi|M"_s,
                           u"Borç İzahat|HAZİRAN MAAŞI"_s, u""_s, u""_s,
                           u"İsim|TCKN (Opsiyonel)|Banka Kodu|Şube Kodu|Hesap|IBAN|Tutar|Borç İzahat|Alacak İzahat"_s,
                           u"ALİ DEMİR|12345678901|046|0144|123456||17002,12|HAZİRAN MAAŞI|HAZİRAN MAAŞI"_s,
                           u"AYŞE YILMAZ|10987654321|046|0144|7654321|HERS|20500,5|HAZİRAN MAAŞI|HAZİRAN MAAŞI"_s}));
    // Codes are cut to the width of the bank, 1234 to 123 and 56789 to 56, and account numbers
    // have 17 digits. Those cells must hold text, because a number would lose its leading zeros.
    EXPECT_EQ(SheetOf(VakifbankSheet),
              (QStringList{u"VAKIFBANK EXCEL DOSYASI"_s, u""_s, u""_s,
                           u"VB MÜŞTERİ NUMARASI|Ödeme Tarihi|01.07.2026|Toplam Ödenecek Tutar ve Personel Sayısı"_s,
                           u"|Şube Kodu|123|37502,62"_s, u"|Kurum Kodu|56|2"_s, u"|Ay|06|Para Birimi"_s,
                           u"9876543|Ödeme Türü|M|TL"_s,
                           u"Personel Adı soyadı|Personel Hesap No|Personel Sicil No|Meblağ|Personel Iban No"_s, u""_s,
                           u"ALİ DEMİR|00000000000123456|12345678901|17002,12"_s,
                           u"AYŞE YILMAZ|00000000007654321|10987654321|20500,5|HERS"_s}));
}

TEST_F(Layouts, PaymentWithoutUsableAccountIsLeftOutAndReported) {
    // 1001 now has three accounts at bank 046 and a fourth elsewhere. 1000 is paid, -50 is
    // reported as negative, 250.50 is paid to the third account, and 7 is neither paid nor
    // reported because it belongs to another bank. The total is 1000 + 250.50 = 1250.50.
    UpdateCard(1001,
               u"BANKA_2='046', HESAP_2='2', BANKA_3='046', SUBE_3='0003', HESAP_3='0000000003', BANKA_4='0999'"_s);
    Pay(1001, u"1000, -50, 250.5, 7"_s);
    UpdateCard(1002, u"HESAP_1=NULL, IBAN_1=NULL"_s);
    // Eight digits are one too many for IsBankasi, whereas 0000000003 above fits in seven once
    // leading zeros are dropped.
    UpdateCard(1003, u"BANKA_1='046', HESAP_1='12345678'"_s);
    UpdateCard(1004, u"BANKA_1='046', HESAP_1=NULL"_s);
    UpdateCard(1005, u"BANKA_1=NULL"_s);
    for (const int number : {1003, 1004, 1005}) Pay(number, u"5, 0, 0, 0"_s);
    // The same number in company 02. The query of Write selects company 01, so these 99 must not
    // show up.
    Pay(1001, u"99, 0, 0, 0"_s, u"02"_s);

    const SalaryFile file = Write(IsBankasi);
    EXPECT_EQ(Content(file.path).mid(50),
              Records({u"2H01440123456 {8}1000.00ALİ DEMİR<55>HAZİRAN MAAŞI<125>"_s,
                       u"2H00030000003 {9}250.50ALİ DEMİR<55>HAZİRAN MAAŞI<125>"_s, u"3{17}2{8}1250.50"_s}));
    EXPECT_EQ(file.total, 1250.5);
    EXPECT_THAT(LeftOutLines(file),
                ElementsAre(u"1001 tutar eksi (-50,00)"_s,
                            u"1002 banka hesap numarası girilmemiş (75 numaralı program) (20.500,50)"_s,
                            u"1005 1. hesabının banka kodu girilmemiş (75 numaralı program) (5,00)"_s,
                            u"1003 hesap numarası bu banka için uzun; en çok 7 hane olabilir (5,00)"_s,
                            u"1004 banka hesap numarası girilmemiş (75 numaralı program) (5,00)"_s));
    EXPECT_EQ(TextOf(Akbank).mid(67, 20), u"00000000012605000004"_s);  // also pays 1003 and 1004 by IBAN

    // This layout's records list only the first three accounts, but 1002 is paid on the fourth.
    UpdateCard(1002, u"BANKA_1='0999', HESAP_1='1', BANKA_4='046', HESAP_4='4'"_s);
    Pay(1002, u"0, 0, 0, 5"_s);
    EXPECT_THAT(
        LeftOutLines(Write(YapiKrediFreeZone)),
        testing::Contains(u"1002 bu banka tipinde personelin yalnız ilk üç hesabına ödeme yapılabilir (5,00)"_s));
}

TEST_F(Layouts, RecordNeverNamesAccountOfAnotherPerson) {
    UpdateCard(
        1001,
        u"BANKA_1='0999', BANKA_2='046', SUBE_2='2', HESAP_2='1234567', BANKA_3='046', HESAP_3='31', SUBE_3='3'"_s);
    Pay(1001, u"0, 5, 0, 0"_s);
    // Skips the header of 27 characters with its line end and takes one record of 83 with its own.
    // The first account is at another bank, so its 11 digits are zeros rather than a number which
    // could be a stranger's at this bank; 31 at branch 3 becomes 0003, 000001 and 3.
    EXPECT_EQ(TextOf(YapiKrediFreeZone).mid(29, 85), Records({u"{11}0002234567100030000013{12}500{5}<84>"_s}));

    // Şekerbank identifies employees by their number, and companies 01 and 02 both have a 1001.
    Change(u"UPDATE TBLSICIL SET BANKA_1='046', HESAP_1='9' WHERE ISYERI='02' AND SICILNO='1001'"_s);
    Pay(1001, u"99, 0, 0, 0"_s, u"02"_s);
    Company.Database.LogIn(u"01"_s, true);
    TXQuery everybody(nullptr);
    // Without a condition on ISYERI, both people numbered 1001 are in the run, and the bank could
    // not tell whom to pay. So the whole file is refused, not just one of the two payments.
    everybody.SQL()->SetText(u"SELECT ISYERI, SICILNO FROM SICIL"_s);
    EXPECT_THROW(WriteSalaryFile(registry.GetBankByIndex(Sekerbank), {.employees = everybody, .info = info}),
                 EZelvarWarning);
}

TEST_F(Layouts, CuttingFirmCodeAddsRemark) {
    EXPECT_THAT(
        Write(Hsbc).remarks,
        ElementsAre(u"Firma şube kodu (1234) bu banka için uzun olduğundan dosyaya 123 olarak yazıldı. Dosyadaki kod "
                    "doğruysa devam ediniz; yanlışsa kodu düzeltip dosyayı yeniden oluşturunuz."_s));
    // A leading zero can go without changing the code, so 0123 is written as 123 with no remark.
    info.FirmaSubeKodu = u"0123"_s;
    EXPECT_THAT(Write(Hsbc).remarks, IsEmpty());
    EXPECT_EQ(Content(info.DosyaAdi).left(3), u"123"_s);
}

TEST_F(Layouts, LongOrUnusualTextsKeepRecordWidth) {
    const auto widths = [&] {
        QList<qsizetype> all;
        for (int layout = 0; layout <= IsBankasi3; ++layout) {
            const TBanka& kind = registry.GetBankByIndex(layout);
            if (kind.GetBankFileType() != bftText || kind.GetSifreli()) continue;
            // Sizes are in bytes and include the carriage return. A line break that came through
            // from a name would add entries to the list, so comparing the lists checks the number
            // of records as well as their widths.
            for (const QByteArray& line : ReadWholeFile(Write(layout).path).split('\n')) all.append(line.size());
        }
        return all;
    };
    const QList<qsizetype> usual = widths();
    // Has line breaks, a tab, a character outside the code page that takes two UTF-16 units, and
    // 40 letters that need one byte each in the code page but two in UTF-8.
    const QString unruly = u"A\r\nB\t😀"_s + QString(40, u'Ğ');
    UpdateCard(1002, u"ADI='%1', SOYADI='%1', ADRES='%1', MERNISNO='123456789012345'"_s.arg(unruly));
    info.Unvan = info.BankaAciklama = info.Referans = info.FirmaAdresi = unruly.repeated(5);
    info.OdemeTuru.clear();
    EXPECT_EQ(widths(), usual);
}

TEST_F(Layouts, AFailureLeavesNoFile) {
    // The amount field of Halkbank holds 11 characters, as in 00017002.12, and 100000000.00 has
    // 12. Cutting it would pay a wrong sum, so the writer throws.
    Pay(1002, u"100000000, 0, 0, 0"_s);
    try {
        Write(Halkbank);
        ADD_FAILURE();
    } catch (const ERangeError& error) {
        EXPECT_TRUE(error.Message().contains(u"1002 AYŞE YILMAZ"_s));
    }

    int failures = 0;
    for (const int layout : {IsBankasi, GarantiSheet}) {
        try {
            const FullDisk disk(200);
            Write(layout);
        } catch (const EStreamError&) {
            ++failures;
        }
    }
    // Shows that both writes really failed, so the empty folder below means that their files were
    // removed.
    EXPECT_EQ(failures, 2);
    EXPECT_THAT(Files(), IsEmpty());
}

}  // namespace
