#pragma once

#include "platform/runtime/text.h"

// Hides texts from people who can open a table or listen to the network.

// Encrypts or decrypts passwords and similar texts. The key is a setting of the installation ("MetinAnahtari"), which
// all its programs share, and the result is printable. A text that was never encrypted is returned unchanged, so older
// values stay readable. `key` 0 is the default.
QString ScrambleTextDir(const QString& text, bool scramble, int key = 0);
inline QString UnscrambleText(const QString& text, int key = 0) { return ScrambleTextDir(text, false, key); }
// Returns the bytes that such a printable text encodes.
QByteArray DecodeScrambleGroups(const QString& text);

// Scrambles or restores a user name as its table stores it. Letters are replaced by letters of the same case, so the
// name still fits its column and can be compared without regard to case. Raises EZelvarWarning when `selector` is
// neither 0 nor 1.
void ShiftScrambleText(QString& text, bool scramble, int selector = 0);
QString ScrambledUserName(QString name);
QString PlainUserName(QString stored);
// Passwords of users are stored encrypted, behind a mark. They must be readable again, because dynamic programs log in
// with them. Older passwords are scrambled in the same way as names.
QString ScrambledUserPassword(const QString& password);
QString PlainUserPassword(const QString& stored);

// Returns the mark by which the database recognises a session of the suite.
QString GetZelDbSifre();

// Returns random characters from A to Z and 0 to 9.
QString RandomCode(int length);

// Returns the token that the notification and approval services require from a caller. It has the two texts and the
// time, encrypted with the key that the site has agreed with the services (setting "ServisAnahtari"). Without that key
// there is no token, and the services refuse the call.
QString BuildAuthToken(const QString& text, const QString& data);
// Decrypts a text that these services have sent. A text that isn't encrypted, or has another key, is returned
// unchanged.
QString ApplyOwnCipher(const QString& text, const QString& key = {});
