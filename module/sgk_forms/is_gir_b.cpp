/*
 * Writes one page for each selected employee: the declaration that reports the start of insured
 * work. BuildReport opens the employee cards and calls WriteEntryDeclaration for each, which fills
 * three templates that join into one frame: the person, the earlier insurance and entry, and the
 * workplace. The templates and the lists of values are tied together only by order, as each run of
 * # takes the next string. A value that is missing in the data must therefore still be passed as
 * an empty string.
 */
#include "module/sgk_forms/is_gir_b.h"

#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/payslips/list_reports.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"

namespace {

// Takes the 35 values of PersonValues. The insurance number has 15 boxes here, 13 under its
// caption and 2 under CD. Fields run across both halves of the form, so a line takes its left
// value first and then those at its right, such as the surname followed by the two gender boxes.
constexpr QStringView Person =
    uR"(
ÚÄÄÄ¿                                                    ÚÄÄÄÄÄÄÄÄÂÄÂÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÂÄÄÄÄÄÄ¿
³SSK³  SOSYAL SİGORTALAR                                 ³ İLK    ³#³ ³            Sigorta Sicil Numarası                 ³³  CD  ³
ÀÄÄÄÙ      KURUMU                                        ÃÄÄÄÄÄÄÄÄÅÄÅÄÅÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÅÅÄÄÄÂÄÄ´
SİGORTALI İŞE GİRİŞ BİLDİRGESİ                           ³ TEKRAR ³#³ ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³³ # ³ #³
                                                         ÃÄÄÄÄÄÄÄÄÁÄÁÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÁÄÄÄÁÄÄ´
ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄ´
³1- Nufüs Cüzdan Seri No ################################³8- Doğum Yeri #############################################³            ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´            ³
³2- Mernis No            ################################³9- Doğum Tarihi (Gün,Ay,Yıl) ##############################³  Fotograf  ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÂÄÄÄÄÄÄÄÄÂÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´            ³
³3- Soyadı               ################################³10- Cinsiyeti                 ³#³ Erkek  ³#³ Kadın         ³            ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÅÄÄÄÄÄÄÄÄÅÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´            ³
³4- İlk Soyadı                                           ³11- Uyruğu                    ³#³ T.C.   ³#³ Yabancı       ³            ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÁÄÄÄÄÄÄÄÄÅÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄ´
³5- Adı                  ################################³12- Nufüsa     ³İl  #####################³Cilt No ######################³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´    Kayıtlı    ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³6- Baba Adı             ################################³    Olduğu     ³İlçe ####################³Aile Sıra(Kütük)No ###########³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´    Yer        ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³7- Ana  Adı             ################################³               ³Mah/Köy #################³Sıra(Sayfa No) ###############³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´)";
// Takes six values: province, name and address of the earlier workplace, the employee's address,
// the entry date and the cross for disabled employees. The other institutions of point 13, the tax
// number and the box for former convicts have no #, so they are printed empty and can be filled in
// by hand.
constexpr QStringView History =
    uR"(
³                                                        ³    Kurumun Adı           ³      Sicil/Sandık No                        ³
³                                                        ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³ 13.Diğer Sosyal Güvenlik Kurumlarında Geçen            ³    T.C.Emekli Sandığı    ³                                             ³
³    Hizmeti Varsa      Sicil/Sandık  No.                ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                                        ³    Bağ-Kur               ³                                             ³
³                                                        ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                                        ³    Diğer (..............)³                                             ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³14- Bu İşyerine Girmeden önce Sigortalı Olarak          ³    İl ###################³Ünvanı#######################################³
³    Çalışmış ise Son İşyerinin                          ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                                        ³    Adresi #############################################################³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³15- Vergi Kimlik No                                     ³   Sigortalı Adresi ####################################################³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³16- Yukarıda yazılı hususların gerçeğe uygun olduğunu ve olabilecek                                   Sigortalının   İmzası      ³
³    değişiklikleri derhal Kuruma ve İşverene bildireceğimi beyan ederim.                                                         ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³17- Sigortalının İşe Başlayacağı/Başladığı Tarih        ³   18-Sgortalı İş Kanununun 25.Maddesine    ÚÄ¿              ÚÄ¿        ³
³    (Gün,Ay,Yıl) #######################################³   Göre Çalıştırılıyorsa                    ³ ³ Eski Hükümlü ³#³  Sakat ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÁÄÄÄÄÄÄÄÄ´)";
// Takes 23 values: province, name, 20 boxes of the insurance number and the address. The boxes are
// 1, 4, 2, 7, 2, 2 and 2 wide, in the order in which WorkplaceValues splits the columns.
constexpr QStringView Workplace =
    uR"(
³                                                    19-İŞYERİNİN                                                                 ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³ İli     ##########################################³                          Sicil Numarası                                     ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÂÄÄÄÄÄÂÄÄÄÄ´
³ Ünvanı  ##########################################³  M   ³ İş Kolu Kodu  ³Şube Kd³        Sıra No            ³İl Kodu³ İlçe³K.K ³
³                                                   ÃÄÄÄÄÄÄÅÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÅÄÄÄÂÄÄÄÅÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÂÄÄÄÅÄÄÄÂÄÄÄÅÄÄÄÂÄÅÄÂÄÄ´
³                                                   ³  #   ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³ # ³#³#³# ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÄÄÁÄÁÄÁÄÄ´
³ Adresi  #########################################################################################################               ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³20-Yukarıda yazılı hususların sigortalının nüfus hüviyet cüzdanindaki                                                            ³
³   ve beyan ettigi resmi belgelerdeki kayitlara uygun bulunduğu ve                            İşverenin imzası veya varsa        ³
³   doğru olduğunu ve adı geçen işyerimizden ayrıldığında  Kuruma      .../.../......             mühür veya Kaşesi               ³
³   usulüne  uygun bildireceğimi beyan eder onaylarım.                                                                            ³
³Ek:Nüfuz Cüzdan Örneği                                                                                                           ³
³                                                                                                                                 ³
³                                                                                                                                 ³
ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ)";

// Returns the values for the Person template in its reading order, which is why identity, family
// and registration columns alternate. Boxes to be crossed come in pairs, and both strings of a
// pair are passed even if neither is set.
QStringList PersonValues(const TDataSet& card) {
    const auto text = [&](QStringView column) { return Text(card, column); };
    // The number must be compared with its blanks at the left. Trimmed, a plain 0 would sort after
    // the 14 blanks and 0 that WasInsuredBefore compares with, and the employee would be taken for
    // one insured before.
    const bool entersAgain = WasInsuredBefore(text(u"SSK_NO"));
    // For the boxes the number is trimmed, so it starts in the first one: 13 digits fill the boxes
    // under the caption and leave the two under CD empty. A number of 0 means there is none and
    // leaves all 15 empty.
    const QString number = text(u"SSK_NO").trimmed(), nationality = text(u"UYRUGU");
    QStringList values;
    // An empty nationality crosses neither nationality box, and a gender other than E or K crosses
    // neither gender box, so unknown data stays visibly open on the form.
    values << CrossIfTrue(!entersAgain) << CrossIfTrue(entersAgain)
           << LettersForBoxes(number == u"0" ? QString() : number, 15) << text(u"SERI_NO") << text(u"DOG_YERI")
           << IdentityNumberOf(card) << DateText(card, u"DOG_TARIH") << text(u"SOYADI")
           << CrossIfTrue(text(u"CINSIYET") == u"E") << CrossIfTrue(text(u"CINSIYET") == u"K")
           << CrossIfTrue(IsTurkishNational(nationality))
           << CrossIfTrue(!nationality.isEmpty() && !IsTurkishNational(nationality)) << text(u"ADI")
           << text(u"NUFUS_IL") << text(u"CILT_NO") << text(u"BABAADI") << text(u"NUFUS_ILCE") << text(u"KUTUK_NO")
           << text(u"ANAADI") << QuarterOrVillage(card) << text(u"SAYFA_NO");
    return values;
}

// Returns the values for the Workplace template. Each part of the insurance number is split on its
// own, so a short part can't move the next one: a file number of 123 gives three digits and four
// empty boxes, and the province still starts in its own box.
QStringList WorkplaceValues(const TDataSet& company) {
    const auto boxes = [&](QStringView column, int count) { return LettersForBoxes(Text(company, column), count); };
    QStringList values = {Text(company, u"IL"), Text(company, u"UNVAN")};
    values << boxes(u"SSK_SEKTOR", 1) << boxes(u"SSK_MESLEK", 4) << boxes(u"SSK_SUBE", 2) << boxes(u"SSK_DOSYANO", 7)
           << ProvinceLettersForBoxes(company) << boxes(u"SSK_ILCE", 2) << boxes(u"SSK_NO", 2) << AddressOf(company);
    return values;
}

}  // namespace

// The company row is read once and used for all declarations, while the cards come from the
// selection made for the report. Each declaration starts a new page, and without selected
// employees none is written.
void TIsGirB::BuildReport() {
    UseFrames();
    const CompanyPayroll payroll(CurrentCompany());
    TXQuery cards(nullptr);
    SelectionOf(*RapFrm).Open(cards, EmployeeCardsSql());
    for (const TXQuery& card : Rows(cards)) {
        // Checked between declarations, so a cancelled report ends after a complete one.
        if (Terminated()) return;
        BreakPage();
        WriteEntryDeclaration(card, payroll.Row());
    }
}

// Writes the three parts from top to bottom. Their order matters, because each template's last
// frame line is the upper border of the next part; only Workplace closes the frame.
void TIsGirB::WriteEntryDeclaration(const TDataSet& card, const TDataSet& company) {
    WriteLines(FillTextForm(Person, PersonValues(card)));
    // The earlier workplace doesn't come from the card: it was handed over when the report was
    // started, so each employee of one run gets the same three texts. A disability degree of 0
    // leaves the last box empty.
    WriteLines(FillTextForm(History, {earlier_.province, earlier_.title, earlier_.address, Text(card, u"ADRES"),
                                      DateText(card, u"GIRISTAR"), CrossIfTrue(Count(card, u"SAKATLIK_DRC") > 0)}));
    WriteLines(FillTextForm(Workplace, WorkplaceValues(company)));
}
