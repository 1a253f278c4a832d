/*
 * Saves a selection form as a named template by preparing the answer to the name form first.
 */
#pragma once

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/templates/rapor_taslak_bilgi_girisi_form.h"
#include "tests/support/user.h"

// Presses Sakla, names the template and returns its number.
inline int SaveTemplate(TOnSorguForm& form, Answers& user, const QString& name) {
    // Must be queued before the click that brings up the form. If another form appears, the cast
    // throws.
    user.Form([name](TForm& shown) {
        auto& information = dynamic_cast<TRaporTaslakBilgiGirisiForm&>(shown);
        information.Aciklama->SetText(name);
        ClickOn(*information.Kaydet);
    });
    ClickOn(*form.btnSakla);
    return form.ReportIncKeyNo;
}
