/*
 * Checks which contacts get a mail made from a design, with what content and attachments, and how
 * printing reports errors. Letters supplies the content through the virtual methods of
 * TDizaynBasimObj, and Contact builds a contact with its design settings in XML. DesignMail sets
 * up a company whose mails go to a local SMTP server. The tests fill IrtibatList, run
 * DoEPostaOperations or Print and compare what the server received. Answers to windows have to be
 * given to user before the call that shows them.
 */
#include "framework/messaging/dizayn_basim_obj.h"
#include "framework/messaging/eposta_dizayn.h"
#include "framework/messaging/tests/messaging_company.h"
#include "platform/services/whole_file.h"
#include "tests/support/local_smtp_server.h"

using testing::ElementsAre;

namespace {

constexpr int Module = 301;

// Letters in a design that has no content for a contact without a name.
struct Letters : TDizaynBasimObj {
    Letters() {
        EPostaDisIslemTipi = disitSatSiparis;
        // The colon can't stay in the name of an attachment: a test below expects
        // Bordro_Mayıs.html.
        EPostaKonu = u"Bordro: Mayıs"_s;
    }
    int GetModulID() const override { return Module; }
    void EPostaHazirlik() override {}
    void StandartEPosta() override { HTMLContent = u"Standart "_s + AdrList.ToName; }
    void DizaynEPosta() override {
        // For a contact without a name HTMLContent stays untouched, so content left over from the
        // previous contact would show up in a mail.
        if (!AdrList.ToName.isEmpty()) HTMLContent = u"Sayın "_s + AdrList.ToName;
    }
    void DoSetPasswordToPDF(QString& file) override { protect(file); }

    // Must be set before a PDF is to be protected, since calling an empty std::function throws.
    std::function<void(QString&)> protect;
};

// An empty design writes H for EPOSTADIZAYN; any other writes E and its code. The flag attached
// decides in the same way about sending the design as an attachment.
TMailList Contact(const QString& address, const QString& name, const QString& design, bool attached = false) {
    return {.ToAdr = address,
            .ToName = name,
            .DizaynBilgileri =
                u"<X><MODULBILGILERI><MODUL><TIP>A</TIP><EPOSTADIZAYN>%1</EPOSTADIZAYN><DZNKOD>%2</DZNKOD>"
                "<EKOLARAKGONDERILSIN>%3</EKOLARAKGONDERILSIN></MODUL></MODULBILGILERI></X>"_s.arg(
                    design.isEmpty() ? u"H"_s : u"E"_s, design, attached ? u"E"_s : u"H"_s)};
}

struct DesignMail : MessagingCompany {
    explicit DesignMail(TZelvarProgram line = npMirvalen) : MessagingCompany(line) {
        company->SetEPosta_Uygulamasi(u'E');
        company->SetSMTPServerName(server.Host());
        company->SetSMTPUserName({});
        if (line == npProf) {
            company->BranchColumn = u"SUBE_KODU"_s;
            Sql(u"UPDATE TBLKULLANP SET SUBE_KODU = 1"_s);
        }
        // Makes BORDRO a known design; the code YOK, used below, is never created.
        FindOrCreateEPostaDizayn(Module, u"BORDRO"_s, {});
    }
    // The received mails, each as "address|body|attachments".
    QStringList ReceivedMails() const {
        QStringList heard;
        for (const HeardMail& mail : server.Mails()) {
            // Only the first line of the body is kept, which is enough to tell the contents apart.
            heard.append(mail.Recipients.join(u';') + u'|' + mail.Body.trimmed().section(u'\r', 0, 0));
            for (const auto& [name, content] : mail.Attachments) heard.last() += u'|' + name;
        }
        return heard;
    }

    const LocalSmtpServer server;
    Letters letters;
};

struct GeneralProductDesignMail : DesignMail {
    GeneralProductDesignMail() : DesignMail(npProf) {}
};

TEST_F(DesignMail, ContactGetsNoContentMadeForAnother) {
    // Only Ayşe and Ece get a mail: the second contact has no name and so no content, Can's design
    // doesn't exist and Deniz has no address. Ayşe's wish for an attachment has no effect in this
    // product line, unlike in npProf below.
    letters.IrtibatList = {Contact(u"a@x"_s, u"Ayşe"_s, u"BORDRO"_s, true), Contact(u"b@x"_s, {}, u"BORDRO"_s),
                           Contact(u"c@x"_s, u"Can"_s, u"YOK"_s), Contact({}, u"Deniz"_s, u"BORDRO"_s),
                           Contact(u"e@x"_s, u"Ece"_s, u"BORDRO"_s)};
    user.Box(TControl::mrOk);
    EXPECT_EQ(letters.DoEPostaOperations(), 2);
    EXPECT_THAT(ReceivedMails(), ElementsAre(u"a@x|Sayın Ayşe"_s, u"e@x|Sayın Ece"_s));

    company->SetEPosta_Uygulamasi(u'H');
    EXPECT_EQ(letters.DoEPostaOperations(), 0);
}

TEST_F(DesignMail, MailIsNotSentWithUnprotectedPdf) {
    // The upper-case ending checks that b.PDF is recognized as a PDF too.
    const QStringList files{home.FilePath(u"a.pdf"_s), home.FilePath(u"b.PDF"_s)};
    for (const QString& file : files) WriteWholeFile(file, "açık");
    letters.FileAttachmentNames = files.join(u';');
    letters.IrtibatList = {Contact(u"a@x"_s, u"Ayşe"_s, u"BORDRO"_s), Contact(u"b@x"_s, u"Can"_s, u"BORDRO"_s)};
    letters.IrtibatList[0].DosyaEkOlarakGonderilsin = true;
    // The file name is a reference, so the changed name decides which file is attached.
    letters.protect = [](QString& file) { WriteWholeFile(file += u".kilitli"_s, "kilitli"); };
    letters.DoEPostaOperations();
    letters.protect = [](QString&) { throw EStreamError(u"Şifrelenemedi"_s); };
    EXPECT_THROW(letters.DoEPostaOperations(), EStreamError);
    // Both mails come from the first run. The second ended with the exception before a mail went
    // out, even to Can, who gets no files.
    EXPECT_THAT(ReceivedMails(), ElementsAre(u"a@x|Sayın Ayşe|a.pdf.kilitli|b.PDF.kilitli"_s, u"b@x|Sayın Can"_s));
}

TEST_F(GeneralProductDesignMail, UsesDesignSettingsOfEachContact) {
    letters.IrtibatList = {Contact(u"a@x"_s, u"Ayşe"_s, u"BORDRO"_s, true), Contact(u"b@x"_s, u"Can"_s, {}),
                           Contact(u"c@x"_s, u"Ece"_s, u"BORDRO"_s)};
    // Ayşe gets the design as a file with the subject as body, Can the standard text for lack of a
    // design, and Ece the design as body.
    EXPECT_EQ(letters.DoEPostaOperations(), 3);
    EXPECT_THAT(ReceivedMails(),
                ElementsAre(u"a@x|Bordro: Mayıs|Bordro_Mayıs.html"_s, u"b@x|Standart Can"_s, u"c@x|Sayın Ece"_s));
}

TEST_F(GeneralProductDesignMail, WebDesktopAttachesDesignAndNamesRiskOnce) {
    // With this parameter the design is attached although both contacts say H.
    company->PrgParam()->AddPrgItem(u"INTERNAL_DESKTOP"_s, u"DESKTOP_WEB_STYLE"_s, {});
    letters.EPostaIcIslemTipi = icitRiskLimitiAsildi;
    letters.EPostaKonu = u"Cari"_s;
    letters.IrtibatList = {Contact(u"a@x"_s, u"Ayşe"_s, u"BORDRO"_s), Contact(u"b@x"_s, u"Can"_s, u"BORDRO"_s)};
    letters.DoEPostaOperations();
    // The risk text is added to the subject. If it were added to EPostaKonu itself for each
    // contact, the second mail would carry it twice. The file name drops the blanks.
    const QString rest = u"|Cari - Risk Limiti Aşıldı|Cari-RiskLimitiAşıldı.html"_s;
    EXPECT_THAT(ReceivedMails(), ElementsAre(u"a@x"_s + rest, u"b@x"_s + rest));
}

TEST_F(DesignMail, PrintErrorNamesDesignLibrary) {
    struct Printed : Letters {
        QString GetDLLName() const override { return u"Tasarim.DLL"_s; }
        void DizaynBasim() override {
            if (const auto print = GetProcFromDLL<void()>("Basim")) print();
        }
        static bool HasLibrary() { return GetProcFromDLL<void()>("Basim") != nullptr; }
    } printed;
    EXPECT_NO_THROW(printed.Print()) << "without the library";
    OfferedLibrary library(u"Tasarim.DLL"_s);
    library.Export<void()>("Basim", [] { throw Exception(u"Kağıt yok"_s); });
    try {
        printed.Print();
        ADD_FAILURE();
    } catch (const Exception& error) {
        EXPECT_TRUE(error.Message().contains(u"Tasarim.DLL") && error.Message().contains(u"Kağıt yok"));
    }
    // The library is still offered, but after Print, even one that failed, GetProcFromDLL no
    // longer finds it.
    EXPECT_FALSE(Printed::HasLibrary());

    printed.EPostaMi = true;
    // Set before Print, so this contact must not get a mail from it.
    printed.IrtibatList = {Contact(u"a@x"_s, u"Ayşe"_s, u"BORDRO"_s)};
    user.Form([](TForm&) {});
    printed.Print();
    EXPECT_TRUE(ReceivedMails().isEmpty()) << "the contact was of an earlier run";
}

}  // namespace
