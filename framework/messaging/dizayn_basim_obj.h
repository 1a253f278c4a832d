#pragma once

#include <vector>

#include "framework/messaging/mail_list.h"

// Mails a document in a module's design. The module says to whom, and makes the content.
class TDizaynBasimObj {
public:
    virtual ~TDizaynBasimObj() = default;

    TMailList AdrList;
    std::vector<TMailList> IrtibatList;  // in its place: a mail for each
    TDisIslemTipi EPostaDisIslemTipi = disitNone;
    int EPostaDizaynId = -1;  // the user is asked for one while there is none
    QString EPostaKonu;
    QString HTMLContent;  // or, with GorselMi, a file that is sent and deleted
    bool GorselMi = false;
    bool OzelDizaynDesteklensin = true;
    QString FileAttachmentNames;  // parted by ";", for those who ask for attachments

    // How many mails have gone.
    int DoEPostaOperations();

protected:
    virtual int GetModulID() const = 0;
    virtual void EPostaHazirlik() = 0;
    virtual void DizaynEPosta() = 0;
    virtual void StandartEPosta() {}
    // May give the file another name. An exception keeps the mail from going.
    virtual void DoSetPasswordToPDF(QString&) {}

private:
    bool MailAddressee();
    bool SendPreparedMail(bool asAttachment);
};

// Without what a file's name can't have, and without blanks.
QString GetSafeFileName(const QString& subject);
