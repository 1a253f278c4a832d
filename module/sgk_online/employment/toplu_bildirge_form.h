#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_online/employment/employment_reader.h"
#include "module/sgk_online/employment/employment_services.h"
#include "module/sgk_online/employment/toplu_bildirge_form.form.h"

// Declares the entries or the exits of many employees, as an XML file for SGK or as a spreadsheet. With the spreadsheet
// they can also be sent to SGK's service.
class TTopluBildirgeForm : public TZuvuOnSorguFormEk, public TTopluBildirgeFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void BrowseBtnClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

protected:
    // Returns the lines of the closing message.
    virtual QStringList Declare(const EmploymentSelection& selection) = 0;

    template <class Record>
    using SendFunction = BatchOutcome (*)(std::span<const Record>, const EmploymentBatch&);
    template <class Record>
    QStringList WriteOrSend(const std::vector<Record>& records, SendFunction<Record> send,
                            const QString& defaultPrefix);

private:
    bool WritesSpreadsheet() const;

    bool choseSpreadsheet_ = false;
};
