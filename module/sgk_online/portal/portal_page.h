#pragma once

#include <QStringList>

#include "module/common/workplace_number.h"

enum class Portal { Declarations, Registrations };

// A page with which the clerk's browser logs in at one of the institution's portals and does one thing there. Its
// scripts are in the folder "pages"; what they are to work with is handed to them as variables.
class PortalPage {
public:
    PortalPage(Portal portal, QString title, QStringList scripts, const PortalCredentials& credentials);

    void Set(QStringView variable, const QString& text);
    // A field of the portal's form, by "#id" or by its name. The page fills them in this order.
    void FillField(QStringView field, const QString& value);

    // In a window of the browser, for which nobody waits. It is served until it is closed, or the module is.
    void SayfayiAc() const;

private:
    QString Html() const;

    Portal portal_;
    QString title_;
    QStringList scripts_;
    QStringList variables_, fields_;
};
