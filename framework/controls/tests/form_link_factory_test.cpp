/*
 * Tests the way from a module and program number to a link action, and from an action with its
 * values to a link of named controls. Links also come from JSON, from a copy or from a record that
 * the user picks in a lookup. DescribeLink turns a whole link into one line, so a single
 * comparison covers its numbers and the names, values and order of its controls. The fixture
 * supplies the company session that the factory reads its settings from.
 */
#include "framework/controls/form_link_factory.h"

#include <gtest/gtest.h>

#include "framework/controls/link_lookups.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/program_rights_list.h"
#include "framework/services/parameter_cache.h"
#include "framework/services/tests/branch_session.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

using Factory = TZelFormlinkFactory;

// Writes module#program and then " name.property=value" for each control, without the dot when
// there is no property. A control with neither name nor value therefore shows as " =", and a null
// link as "none".
QString DescribeLink(const std::unique_ptr<TZelFormLink>& link) {
    if (!link) return u"none"_s;
    QString text = u"%1#%2"_s.arg(link->ModulNo).arg(link->ProgramNo);
    for (int i = 0; i < link->Count(); ++i) {
        const TZelFormLinkControl& control = *link->Item(i);
        text += u' ' + control.CtrlName + (control.CtrlPropName.isEmpty() ? QString() : u'.' + control.CtrlPropName);
        text += u'=' + control.CtrlValue;
    }
    return text;
}

struct FormLinkFactory : testing::Test {
    FormLinkFactory() { company->SetTblWhrFNValue(0); }
    // The query cache is reached through a global function and outlives the fixture, so an answer
    // read from this test's tables could otherwise reach the next test.
    ~FormLinkFactory() override { GetCacheQueryManager().ClearAllQuery(); }

    CompanySession<BranchSession> company;
};

}  // namespace

TEST_F(FormLinkFactory, FindsTheLinkActionOfAProgram) {
    EXPECT_EQ(ActHizliOdeme, 173);
    const std::tuple<int, int, TZelLinkAction> cases[] = {
        {30, 13, ActPersonelTanimlama},  {999, 1, ActNone},    {-1, -1, ActNone},   {37, 59, ActBankaHesapKayıtları},
        {37, 9, ActBankaHesapKayıtları}, {4, 70, ActDepoKodu}, {4, 16, ActStsabit}, {40, 1, ActNone},
        {16, 12, ActIsEmriUstIEKapali},
    };
    for (const auto& [module, program, action] : cases)
        EXPECT_EQ(Factory::GetLinkAction(module, program), action) << module << '#' << program;

    company.Database.Driver().Execute(u"INSERT INTO URMPAR (SUBE_KODU, USTISEMRIKULLANIMI) VALUES (0, 'E')"_s);
    // The loop above already asked for 16#12 while URMPAR had no such row. The cache is emptied so
    // that the new row is read and the action changes from ActIsEmriUstIEKapali to
    // ActIsEmriUstIEAcik.
    GetCacheQueryManager().ClearAllQuery();
    EXPECT_EQ(Factory::GetLinkAction(16, 12), ActIsEmriUstIEAcik);
    EXPECT_TRUE(FormLinkHasLookup(30, 13));
    EXPECT_FALSE(FormLinkHasLookup(4, 18));
}

TEST_F(FormLinkFactory, GivesEachControlItsValue) {
    // Values do not simply follow the order of the controls: "7;1.2.2023" puts the second value in
    // Tarih and the first in sirano, and "A;B" puts A in both controls. A "0" is blanked for
    // ActDepoKodu but kept for ActLocalDepo. Action 200 yields a link numbered -1#-1 without
    // controls, not a null one.
    const std::tuple<TZelLinkAction, QString, QString> cases[] = {
        {ActPersonelTanimlama, u"01"_s, u"30#13 ISYERI=01 SICILNO="_s},
        {ActSıraNo, u"7;1.2.2023"_s, u"11#30 Tarih=1.2.2023 sirano=7"_s},
        {ActUakUsk, u"A;B"_s, u"34#5 emirno__1=A emirno__2=A"_s},
        {ActUSKReceteKarsilastirma, u"a;b;c"_s,
         u"16#104 BelgeTarih.Date=a BelgeTarih__2.Date=b Rapor_no=c Rapor_No__1="_s},
        {ActDepoKodu, u"0"_s, u"4#70 DEPO="_s},
        {ActDepoKodu, u"3"_s, u"4#70 DEPO=3"_s},
        {ActLocalDepo, u"0"_s, u"4#70 DEPO=0"_s},
        {ActFiktif, u""_s, u"-1#-1"_s},
        {ActFiktif, u"a;b;c"_s, u"-1#-1 =a =b =c"_s},
        {ActDinDepoHucreToplama, u"a"_s, u"33#6 ="_s},
        {TZelLinkAction(200), u"a"_s, u"-1#-1"_s},
    };
    // SkipEmptyParts makes "" an empty list. Without it the list would hold one empty value.
    for (const auto& [action, values, link] : cases)
        EXPECT_EQ(DescribeLink(Factory::GetZelLink(action, values.split(u';', Qt::SkipEmptyParts))), link);

    // The same action and value give different controls by release: 9.17 fills cfisno, while 9.18
    // fills tarih_maskedit and adds three empty controls.
    company->OnayliVer().SetMajor(9);
    company->OnayliVer().SetRelease(17);
    EXPECT_EQ(DescribeLink(Factory::GetZelLink(ActKasaKayit, {u"a"_s})), u"6#2 cfisno=a");
    company->OnayliVer().SetRelease(18);
    EXPECT_EQ(DescribeLink(Factory::GetZelLink(ActKasaKayit, {u"a"_s})), u"6#2 tarih_maskedit=a IO= TIP= ZAMAN=");
}

TEST_F(FormLinkFactory, BuildsLinksFromJsonAndCopiesThem) {
    // Broken JSON gives no link, but an empty object gives one with the passed numbers and no
    // controls.
    EXPECT_EQ(DescribeLink(Factory::GetZelCustomLink(301, 22, u"{"_s)), u"none");
    EXPECT_EQ(DescribeLink(Factory::GetZelCustomLink(301, 22, u"{}"_s)), u"301#22");
    // The number 7 is read as the text "7". The bare 3 is not an object, yet it still adds a
    // control with empty name and value, hence the final " =".
    const auto link = Factory::GetZelCustomLink(
        301, 22, uR"({"Data":[{"CtrlName":"Ad","CtrlValue":"Işık"},{"CtrlName":"No","CtrlValue":7},3]})"_s);
    EXPECT_EQ(DescribeLink(link), u"301#22 Ad=Işık No=7 =");

    const auto source = Factory::GetZelLink(ActUSKReceteKarsilastirma, {u"a"_s});
    // The target already has its own numbers and three controls, so equal descriptions show that
    // CopyLink replaces them and does not append.
    Factory::CopyLink(*source, *link);
    EXPECT_EQ(DescribeLink(link), DescribeLink(source));
}

TEST_F(FormLinkFactory, LeadsToTheRecordThatTheUserPicks) {
    std::vector<TLookup> asked;
    OfferedLibrary lookups(u"ZorpDB.DLL"_s);
    // Both exports give the same answer, so it does not matter which one the factory calls. The
    // answer is split at semicolons: the first part goes to NUMARA, the second to CARIKOD, and the
    // third is not used in the link.
    for (const char* name : {"RCall", "RCallExtended"})
        lookups.Export<PickValue>(name, [&](TLookup lookup, DataGlobal) {
            asked.push_back(lookup);
            return u"F 0001;120 01;IŞIK A.Ş."_s;
        });

    EXPECT_EQ(DescribeLink(Factory::GetZelLinkWithLookup(1, 1)), u"1#1 NUMARA=F 0001 CARIKOD=120 01");
    EXPECT_EQ(asked.at(0).table, u"FATREHBER");
    EXPECT_EQ(asked[0].restriction.simplified(), u"FTIRSIP='1' And (SUBE_KODU = 0)");
    EXPECT_EQ(asked[0].columns.at(3).caption, u"Tarih");

    // Neither program asks the user: 4#18 gets a link with an empty value and 999#1 gets none, so
    // the count of lookups stays at one.
    EXPECT_EQ(DescribeLink(Factory::GetZelLinkWithLookup(4, 18)), u"4#18 STOK_KODU=");
    EXPECT_EQ(DescribeLink(Factory::GetZelLinkWithLookup(999, 1)), u"none");
    EXPECT_EQ(asked.size(), 1u);

    // The restriction is written for the database in use, so Oracle gets its own NVL function.
    // This is the second lookup asked, hence index 1.
    company->SetDataBaseType(dtOracle);
    Factory::ShowActionLookup(ActAmbarCikis);
    EXPECT_TRUE(asked.at(1).restriction.contains(u"NVL(YEDEK"));
}

TEST_F(FormLinkFactory, EveryLookupAndItsColumnsHaveACaption) {
    // The exact count makes an added or dropped lookup show up here, and keeps the loop from
    // passing on an empty table.
    EXPECT_EQ(LinkLookups().size(), 46u);
    for (const auto& [action, lookup] : LinkLookups()) {
        std::vector<LinkLookup::Text> texts = {lookup.caption};
        for (const LinkLookup::Field& field : lookup.fields) texts.push_back(field.caption);
        for (const auto [module, number] : texts) {
            const QString text = GetTextById(number, module);
            // A text that contains its own number is refused too, since it may be only the number
            // handed back in place of a caption.
            EXPECT_FALSE(text.isEmpty() || text.contains(QString::number(number))) << module << '/' << number;
        }
    }
}
