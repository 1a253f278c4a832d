#include "framework/foundation/scramblers.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QFileInfo>
#include <QMessageAuthenticationCode>
#include <QRandomGenerator>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/clock.h"
#include "platform/services/cipher.h"

namespace {

constexpr qsizetype BlockSize = 16;
constexpr QStringView PasswordMark = u"#ZDI#";

QByteArray CipherKey(const QString& secret) {
    return QCryptographicHash::hash(secret.toUtf8(), QCryptographicHash::Sha256);
}

// A check value of the text, which also starts its encryption. So two texts never have the same key stream, and a text
// that was not encrypted is recognised.
constexpr qsizetype CheckValueSize = 6;
QByteArray CheckValueOf(const QByteArray& plain, const QByteArray& key) {
    return QMessageAuthenticationCode::hash(plain, key, QCryptographicHash::Sha256).first(CheckValueSize);
}

// Encrypts or decrypts bytes and keeps their number, so that a password still fits its column.
QByteArray ApplyKeyStream(QByteArray bytes, const QByteArray& key, const QByteArray& check) {
    const QByteArray stream = EncryptAesCbc(QByteArray(bytes.size(), '\0'), key, check.leftJustified(BlockSize, '\0'));
    for (qsizetype i = 0; i < bytes.size(); ++i) bytes[i] = char(bytes[i] ^ stream[i]);
    return bytes;
}

}  // namespace

QByteArray DecodeScrambleGroups(const QString& text) {
    const auto decoded = QByteArray::fromBase64Encoding(text.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    return decoded ? *decoded : QByteArray();
}

QString ScrambleTextDir(const QString& text, bool scramble, int key) {
    const QByteArray cipherKey =
        CipherKey(InstallationSetting(u"MetinAnahtari", u"Zelvar"_s) + u'/' + QString::number(key));
    if (scramble) {
        const QByteArray plain = text.toUtf8();
        const QByteArray check = CheckValueOf(plain, cipherKey);
        return QString::fromLatin1((check + ApplyKeyStream(plain, cipherKey, check)).toBase64());
    }
    const QByteArray bytes = DecodeScrambleGroups(text);
    if (bytes.size() < CheckValueSize) return text;
    const QByteArray check = bytes.first(CheckValueSize);
    const QByteArray plain = ApplyKeyStream(bytes.sliced(CheckValueSize), cipherKey, check);
    return CheckValueOf(plain, cipherKey) == check ? QString::fromUtf8(plain) : text;
}

// --- User names and passwords ---

void ShiftScrambleText(QString& text, bool scramble, int selector) {
    static constexpr QStringView alphabets[] = {u"ABCÇDEFGĞHIİJKLMNOÖPQRSŞTUÜVWXYZ",
                                                u"abcçdefgğhıijklmnoöpqrsştuüvwxyz", u"0123456789"};
    if (selector != 0 && selector != 1) RaiseWarning(u"Zelvar Güvenlik Hatası!"_s);
    qsizetype step = selector == 0 ? 7 : 19;
    for (QChar& c : text) {
        step += 3;
        for (const QStringView alphabet : alphabets) {
            const qsizetype place = alphabet.indexOf(c);
            if (place < 0) continue;
            const qsizetype shift = step % alphabet.size();
            c = alphabet[(place + (scramble ? shift : alphabet.size() - shift)) % alphabet.size()];
            break;
        }
    }
}

QString ScrambledUserName(QString name) {
    ShiftScrambleText(name, true);
    return name;
}

QString PlainUserName(QString stored) {
    ShiftScrambleText(stored, false);
    return stored;
}

QString ScrambledUserPassword(const QString& password) {
    return PasswordMark.toString() + ScrambleTextDir(password, true);
}

QString PlainUserPassword(const QString& stored) {
    return stored.startsWith(PasswordMark) ? UnscrambleText(stored.sliced(PasswordMark.size())) : PlainUserName(stored);
}

QString GetZelDbSifre() {
    const TBasisClass& session = Session();
    QString mark = IsBridgeActive() ? session.QvAppName()
                   : session.DataBaseType() == dtOracle
                       ? QFileInfo(QCoreApplication::applicationFilePath()).fileName().toUpper()
                       : QString::number(session.MainFormHandle());
    mark += InstallationSetting(u"OturumEki", u"ZELOTURUM1"_s);
    ShiftScrambleText(mark, true);
    HideInTraces(mark);
    return mark;
}

// --- Encryption for services ---

QString RandomCode(int length) {
    static constexpr QStringView characters = u"ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    QString code(length, QChar());
    for (QChar& c : code) c = characters[QRandomGenerator::system()->bounded(int(characters.size()))];
    return code;
}

QString BuildAuthToken(const QString& text, const QString& data) {
    const QString secret = InstallationSetting(u"ServisAnahtari");
    if (secret.isEmpty()) return {};
    const QString content = QStringList{text, data, DateToIso(Now()), RandomCode(16)}.join(u'\n');
    QByteArray vector(BlockSize, '\0');
    QRandomGenerator::system()->generate(vector.begin(), vector.end());
    return QString::fromLatin1((vector + EncryptAesCbc(content.toUtf8(), CipherKey(secret), vector)).toBase64());
}

QString ApplyOwnCipher(const QString& text, const QString& key) {
    const QString secret = key.isEmpty() ? InstallationSetting(u"ServisAnahtari") : key;
    const QByteArray bytes = DecodeScrambleGroups(text);
    if (secret.isEmpty() || bytes.size() < 2 * BlockSize || bytes.size() % BlockSize != 0) return text;
    const auto plain = DecryptAesCbc(bytes.sliced(BlockSize), CipherKey(secret), bytes.first(BlockSize));
    return plain ? QString::fromUtf8(*plain) : text;
}
