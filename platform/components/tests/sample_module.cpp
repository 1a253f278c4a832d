/*
 * The handlers of the sample module each append one line to a shared log, which thus shows their
 * order.
 */
#include "platform/components/tests/sample_module.h"

#include "platform/components/tests/sample_table.h"
#include "platform/components/timer.h"

#include "platform/components/tests/sample_module.form.inc"

QStringList TSampleModule::log;

void TSampleModule::ModuleCreate(TObject* sender) { log.append(u"create "_s + sender->ClassName()); }

void TSampleModule::ModuleDestroy(TObject*) { log.append(u"destroy "_s + Sicil->TableName); }

void TSampleModule::SicilAfterOpen(TObject* sender) {
    // The sender must be a TSampleTable, and Sicil must already have its Master when a table
    // opens.
    log.append(u"open %1 after %2"_s.arg(dynamic_cast<TSampleTable*>(sender)->TableName, Sicil->Master()->Name()));
}

void TSampleModule::UyariTimer(TObject*) { log.append(u"tick"_s); }

#include "moc_sample_module.cpp"
