#include "framework/script/web_browser_wrapper.h"

#include <QRegularExpression>

#include "framework/controls/zel_web_browser.h"
#include "framework/foundation/type_library.h"
#include "moc_web_browser_wrapper.cpp"

namespace {

const TypeLibraryEntry entry(ComponentLibraryId, ZelPTWebBrowser::ZelTWebBrowser::GetZelIID());
const ClassRegistration<ZelPTWebBrowser> registration;

QString ExtractBody(const QString& html) {
    static const QRegularExpression body(
        u"<body[^>]*>(.*)</body>"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
    const QRegularExpressionMatch found = body.match(html);
    return found.hasMatch() ? found.captured(1) : html;
}

// The page, or the body of the page, that the browser showed when the script read the property. Scripts can't change
// it.
class PageObject final : public AutomationObject {
public:
    PageObject(TWebBrowser::TDocument page, bool isBody) : page_(std::move(page)), isBody_(isBody) {}

    QString TypeName() const override { return Members().InterfaceName(); }
    int FindMember(QStringView name) const override { return Members().Find(name); }
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override {
        return Members().Invoke(*this, member, access, arguments);
    }

private:
    const AutomationMembers& Members() const {
        using Self = PageObject;
        static const AutomationMembers ofDocument =
            MembersOf<Self>(u"HTMLDocument"_s)
                .Property(u"title"_s, [](Self& self) { return self.page_.Title; })
                .Property(u"URL"_s, [](Self& self) { return self.page_.URL; })
                .Property(u"body"_s, [](Self& self) { return std::make_shared<Self>(self.page_, true); });
        static const AutomationMembers ofBody =
            MembersOf<Self>(u"HTMLBody"_s)
                .Property(u"innerText"_s, [](Self& self) { return self.page_.Text; })
                .Property(u"innerHTML"_s, [](Self& self) { return ExtractBody(self.page_.Html); });
        return isBody_ ? ofBody : ofDocument;
    }

    TWebBrowser::TDocument page_;
    bool isBody_;
};

std::shared_ptr<AutomationObject> ReadDocument(TZelWebBrowser& browser) {
    const std::optional<TWebBrowser::TDocument> page = browser.Document();
    return page ? std::make_shared<PageObject>(*page, false) : nullptr;
}

}  // namespace

std::shared_ptr<AutomationObject> ZelPTWebBrowser::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTWebBrowser>(object);
}

const AutomationMembers& ZelPTWebBrowser::ZelTWebBrowser::Members() const {
    static const AutomationMembers members = MembersOf<TZelWebBrowser>(u"IZelTWebBrowser"_s)
                                                 .Includes(ZelTWinControl::Table())
                                                 .Method(u"Navigate"_s, &TZelWebBrowser::Navigate)
                                                 .Method(u"SetDisplayHTML"_s, &TZelWebBrowser::LoadFromString)
                                                 .Property(u"Document"_s, ReadDocument);
    return members;
}
