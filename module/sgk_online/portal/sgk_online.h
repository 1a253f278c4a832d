#pragma once

#include <QString>

// Opens pages in the clerk's browser that log in at SGK's portals with the company's credentials; the clerk types the
// security code. Results are only shown in the browser. If a page can't be opened, a message says why.
class SgkOnline {
public:
    // These two upload an XML file.
    static void EBildirgeGonder(const QString& filePath, const QString& isyeri);
    static void TopluGirCikXmlGonder(const QString& filePath, const QString& isyeri, bool giris);

    // These two fill in the portal's form for an employee of the current company. The clerk checks the form and sends
    // it.
    static void BildirgeHtmlOlustur(const QString& sicilNo);
    static void CikisBildirgeHazirla(const QString& sicilNo);  // only if he leaves in the current month
};
