#pragma once

#include <QString>

// Has the clerk's browser log in at the institution's portals, with the company's credentials and the security code
// that he types. What comes of it is seen only there; what prevents it is told in a message.
class SgkOnline {
public:
    // They upload an XML file.
    static void EBildirgeGonder(const QString& filePath, const QString& isyeri);
    static void TopluGirCikXmlGonder(const QString& filePath, const QString& isyeri, bool giris);

    // They fill in the portal's form for an employee of the current company, which the clerk checks and sends.
    static void BildirgeHtmlOlustur(const QString& sicilNo);
    static void CikisBildirgeHazirla(const QString& sicilNo);  // nothing unless he leaves in this month
};
