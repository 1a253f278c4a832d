/*
 * Keeps a user's page set-up choices as one JSON text per report, under a common settings key.
 * Saving and reading must agree on the four members "setup", "header", "footer" and "texts".
 */
#include "framework/reports/stored_page_setup.h"

#include "framework/services/settings_store.h"
#include "platform/services/json.h"

// The field names become the JSON names, so renaming a field makes stored choices unreadable. A
// missing field raises an exception, which SayfaDuzeniOku turns into false.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(PageFont, name, size, bold, italic, underline, strikeOut)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(HeaderGrid, cells, fonts)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(HeaderOptions::Option, name, code)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(PageSetup, header, footer, leftMargin, rightMargin, topMargin, bottomMargin,
                                   centersHorizontally, centersVertically, gridLines, noColor, rowHeadings,
                                   columnHeadings, leftToRight, scale)

namespace {

const QString Key = u"SayfaDuzeni"_s;

}  // namespace

bool SayfaDuzeniOku(const QString& reportUnqId, StoredPageSetup& choices) {
    ZelvarRegistry settings(GetThreadStackGlobal(), true);
    settings.OpenKey(Key);
    try {
        const auto stored = nlohmann::json::parse(settings.ReadString(reportUnqId).toStdString());
        // Filled separately and moved at the end, so a failure halfway leaves the caller's choices
        // alone.
        StoredPageSetup read;
        stored.at("setup").get_to(read.setup);
        stored.at("header").get_to(read.header);
        stored.at("footer").get_to(read.footer);
        for (const nlohmann::json& text : stored.at("texts"))
            read.options.All.push_back(text.get<HeaderOptions::Option>());
        choices = std::move(read);
        return true;
    } catch (const nlohmann::json::exception&) {
        return false;
    }
}

void SayfaDuzeniSakla(const QString& reportUnqId, const StoredPageSetup& choices) {
    // Stores only the texts added after the built-in ones; reading appends them to a new list.
    const std::vector texts(choices.options.All.begin() + HeaderOptions::BuiltInCount, choices.options.All.end());
    const nlohmann::json stored{
        {"setup", choices.setup}, {"header", choices.header}, {"footer", choices.footer}, {"texts", texts}};
    ZelvarRegistry settings(GetThreadStackGlobal(), true);
    settings.OpenKey(Key);
    settings.WriteString(reportUnqId, QString::fromStdString(stored.dump(-1, ' ', true)));
}
