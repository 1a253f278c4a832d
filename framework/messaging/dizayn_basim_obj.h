#pragma once

#include <vector>

#include "framework/foundation/library_slots.h"
#include "framework/messaging/mail_list.h"

// What a design library tells of its last run.
struct TQvPrintDataInfo {
    int UniqueID = 0;
    int BlockCount = 0;
};
// Set by a host that wants its own input printed; only the design library looks into it.
inline thread_local std::shared_ptr<void> ThreadPrintInput;

// Prints or mails a document in a module's design. The module says to whom, and makes the content.
class TDizaynBasimObj {
public:
    virtual ~TDizaynBasimObj() = default;

    bool EPostaMi = false;  // Print mails
    bool AfterPrintDisposeDizaynDll = true;
    TIcIslemTipi EPostaIcIslemTipi = icitNone;
    TMailList AdrList;
    std::vector<TMailList> IrtibatList;  // in its place: a mail for each
    TDisIslemTipi EPostaDisIslemTipi = disitNone;
    int EPostaDizaynId = -1;  // the user is asked for one while there is none
    QString EPostaKonu;
    QString EPostaGonderen;  // the user himself while there is none
    QString HTMLContent;     // or, with GorselMi, a file that is sent and deleted
    bool GorselMi = false;
    bool OzelDizaynDesteklensin = true;
    QString FileAttachmentNames;  // parted by ";", for those who ask for attachments

    // How many mails have gone.
    int DoEPostaOperations();
    void DoBasimOperations();
    // One of the two with the library around it, and without what is left of the mail before.
    TQvPrintDataInfo Print();

    // A thread has one design library. One that is missing has no exports.
    void LoadBasimDLL();
    static void FreeBasimDLL();

protected:
    virtual int GetModulID() const = 0;
    virtual QString GetDLLName() const { return {}; }  // none where the module has its designs itself
    virtual void EPostaHazirlik() = 0;
    virtual void BasimHazirlik() {}  // before each print, and each mail in a design
    virtual void DizaynBasim() {}
    virtual void DizaynEPosta() = 0;
    virtual void StandartEPosta() {}
    // May give the file another name. An exception keeps the mail from going.
    virtual void DoSetPasswordToPDF(QString&) {}

    template <class Signature>
    static std::function<Signature> GetProcFromDLL(const char* ProcName) {
        return DizaynHandle() ? FindExport<Signature>(DizaynHandle(), ProcName) : nullptr;
    }

private:
    static LibraryHandle& DizaynHandle();
    void ResetEPostaBilgileri();
    bool SendMailToAddressee();
    bool SendPreparedMail(bool asAttachment);
};

// Without what a file's name can't have, and without blanks.
QString GetSafeFileName(const QString& subject);
