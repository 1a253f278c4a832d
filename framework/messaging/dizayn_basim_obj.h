#pragma once

#include <vector>

#include "framework/foundation/library_slots.h"
#include "framework/messaging/mail_list.h"

// What a design library reports about its last run.
struct TQvPrintDataInfo {
    int UniqueID = 0;
    int BlockCount = 0;
};
// Set by a host that has data of its own to print; only the design library reads it.
inline thread_local std::shared_ptr<void> ThreadPrintInput;

// Prints or mails a document in a module's design. The module's derived class supplies the recipients and the content.
class TDizaynBasimObj {
public:
    virtual ~TDizaynBasimObj() = default;

    bool EPostaMi = false;  // Print() sends mails instead of printing
    bool AfterPrintDisposeDizaynDll = true;
    TIcIslemTipi EPostaIcIslemTipi = icitNone;
    TMailList AdrList;
    std::vector<TMailList> IrtibatList;  // used instead of AdrList: each contact gets a mail
    TDisIslemTipi EPostaDisIslemTipi = disitNone;
    int EPostaDizaynId = -1;  // -1 until a design is chosen, perhaps by the user
    QString EPostaKonu;
    QString EPostaGonderen;  // the sender's address; if empty, the user is the sender
    QString HTMLContent;     // HTML of the mail; with GorselMi, path of a file that is sent and then deleted
    bool GorselMi = false;
    bool OzelDizaynDesteklensin = true;
    QString FileAttachmentNames;  // separated by ";"; sent only to contacts who want attachments

    // Returns the number of mails sent.
    int DoEPostaOperations();
    void DoBasimOperations();
    // Mails or prints with the design library loaded, after clearing the data of the previous mail.
    TQvPrintDataInfo Print();

    // Each thread has one design library. A missing library is treated as one without exports.
    void LoadBasimDLL();
    static void FreeBasimDLL();

protected:
    virtual int GetModulID() const = 0;
    virtual QString GetDLLName() const { return {}; }  // empty when the module contains its designs itself
    virtual void EPostaHazirlik() = 0;
    virtual void BasimHazirlik() {}  // called before each print, and before each mail in a design
    virtual void DizaynBasim() {}
    virtual void DizaynEPosta() = 0;
    virtual void StandartEPosta() {}
    // Protects a PDF before it is mailed, and may give it another name. An exception keeps the mail from being sent.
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

// Replaces the characters that a file name can't have, and removes blanks.
QString GetSafeFileName(const QString& subject);
