/*
 * Creates a signer from the configured key file and password, and signs report files with it. One
 * signer can serve several files, because SignReportFile only borrows it.
 */
#include "framework/reports/report_signature.h"

#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"

std::unique_ptr<FileSigner> CreateSignKernel() {
    try {
        const QString keyFile = InstallationSetting(u"ImzaDosyasi");
        // Thrown inside the try, so a missing setting is reported through the same warning as a
        // key that can't be loaded.
        if (keyFile.isEmpty())
            throw Exception(u"E-imza dosyası tanımlı değil. Sistem yöneticinize başvurunuz (ImzaDosyasi)."_s);
        return std::make_unique<FileSigner>(keyFile, UnscrambleText(InstallationSetting(u"ImzaSifresi")));
    } catch (const Exception& error) {
        RaiseWarning(u"Zelvar e-imza nesnesi oluşturulamadı\r\n"_s + error.Message() +
                     u"\r\nRapor bu yüzden yazdırılmadı, dosyaya da kaydedilmedi."_s);
    }
}

void SignReportFile(const FileSigner& Kernel, const QString& Caption, const QString& FileName) {
    try {
        Kernel.SignFile(FileName);
    } catch (const Exception& error) {
        RaiseWarning(Caption + u"\r\n"_s + FileName + u" dosyası imzalanamadı \r\n"_s + error.Message());
    }
}
