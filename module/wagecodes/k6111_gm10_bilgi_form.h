#pragma once

#include "module/shell/pchild_form.h"
#include "module/wagecodes/k6111_gm10_bilgi_form.form.h"

// Law 6111, provisional article 10: an employer pays less for employees hired on top of his usual number. Shows the
// employees marked for this, the numbers that decide, and whether they can benefit.
class TK6111Gm10BilgiForm : public TPFormChild, public TK6111Gm10BilgiFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;
    // Creates the window for the employee's card, which shows it modally and frees it.
    static TK6111Gm10BilgiForm* K6111FormOlustur(TComponent* Sender);

    void FormShow(TObject* Sender);
};
