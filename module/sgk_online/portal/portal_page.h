#pragma once

#include <QStringList>

#include "module/common/workplace_number.h"

enum class Portal { Declarations, Registrations };

// A web page that logs the clerk's browser in at one of SGK's portals and then does one thing there, such as uploading
// a file. Its scripts are in the folder "pages" and get their data as variables.
class PortalPage {
public:
    PortalPage(Portal portal, QString title, QStringList scripts, const PortalCredentials& credentials);

    void Set(QStringView variable, const QString& text);
    // Sets a field of the portal's form, given as "#id" or by its name. The page fills the fields in the order of these
    // calls.
    void FillField(QStringView field, const QString& value);

    // Opens the page in the browser and returns at once. The page works until its window or the module is closed.
    void SayfayiAc() const;

private:
    QString Html() const;

    Portal portal_;
    QString title_;
    QStringList scripts_;
    QStringList variables_, fields_;
};
