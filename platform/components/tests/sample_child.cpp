/*
 * The handlers of the sample frame and the derived module add lines to the shared log. Those of
 * the derived module call the inherited handler first, so its line comes before theirs.
 */
#include "platform/components/tests/sample_child.h"

#include "platform/components/tests/sample_table.h"

#include "platform/components/tests/sample_child.form.inc"
#include "platform/components/tests/sample_frame.form.inc"

namespace {
const ClassRegistration<TSampleFrame> registration;
}

void TSampleFrame::ListeAfterOpen(TObject*) { TSampleModule::log.append(u"open "_s + Liste->TableName); }

void TSampleChild::ChildDestroy(TObject* sender) {
    ModuleDestroy(sender);
    log.append(u"destroy child"_s);
}

void TSampleChild::SicilAyAfterOpen(TObject* sender) {
    SicilAfterOpen(sender);
    log.append(u"child"_s);
}

#include "moc_sample_child.cpp"
