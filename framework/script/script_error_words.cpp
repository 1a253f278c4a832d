/*
 * Turns a script engine's error into Turkish words for the user, while keeping the part that names
 * the culprit. The engine's description is its standard text for the number, perhaps followed by a
 * subject. The standard text is cut off, its translation is looked up by number, and the subject
 * is put back behind it. A description that doesn't fit this pattern comes back unchanged.
 */
#include "framework/script/script_error_words.h"

#include <unordered_map>

#include "platform/script/script_error.h"

QString ExplainScriptError(int number, const QString& description) {
    static const std::unordered_map<int, QStringView> words = {
        {5, u"Bu işlev bu değerle çağrılamaz"},
        {6, u"Sayı çok büyük"},
        {7, u"Bellek yetmiyor"},
        {9, u"Dizinin böyle bir elemanı yok"},
        {10, u"Dizi şu anda değiştirilemez"},
        {11, u"Sıfıra bölünüyor"},
        {13, u"Değerin türü uymuyor"},
        {14, u"Metin çok uzun"},
        {28, u"Çağrılar iç içe çok derin"},
        {91, u"Değişkene bir nesne atanmamış"},
        {92, u"For döngüsü başlatılmamış"},
        {94, u"Boş (Null) değer burada kullanılamaz"},
        {424, u"Burada bir nesne olmalı"},
        {429, u"Bu nesne oluşturulamıyor"},
        {438, u"Nesnenin böyle bir özelliği ya da işlevi yok"},
        {449, u"Zorunlu bir değer verilmemiş"},
        {450, u"Verilen değerlerin sayısı yanlış"},
        {451, u"Nesne bir liste değil"},
        {457, u"Bu anahtar listede zaten var"},
        {500, u"Değişken tanımlanmamış"},
        {501, u"Buna değer atanamaz"},
        {505, u"Noktanın önünde nesne yok"},
        {506, u"Sınıf tanımlanmamış"},
        {1002, u"Yazım hatası"},
        {1010, u"Burada bir ad olmalı"},
        {1023, u"Burada bir ifade olmalı"},
        {1024, u"Burada bir komut olmalı"},
        {1025, u"Komut burada bitmeliydi"},
        {1026, u"Burada bir tam sayı olmalı"},
        {1027, u"Burada 'While' ya da 'Until' olmalı"},
        {1030, u"Ad çok uzun"},
        {1031, u"Sayı geçersiz"},
        {1032, u"Geçersiz karakter"},
        {1033, u"Metnin tırnağı kapanmamış"},
        {1039, u"'Exit' burada kullanılamaz"},
        {1041, u"Bu ad ikinci kez tanımlanıyor"},
        {1044, u"Yordam parantezsiz çağrılmalı"},
        {1045, u"Burada sabit bir değer olmalı"},
    };
    // Reaching the time limit has no error number of its own, so it is known by number 0 and this
    // exact text.
    if (number == 0 && description == u"Script execution was stopped") return u"Script çok uzun sürdü; durduruldu"_s;
    const QString ofEngine = ScriptErrorText(number);
    // Err.Raise 11 with the text "Ücret yok" doesn't begin with the engine's text for 11, so the
    // script's own words are kept.
    if (!description.startsWith(ofEngine)) return description;
    // For Sqr(-1) the subject is ": 'Sqr'", which gives "Bu işlev bu değerle çağrılamaz: 'Sqr'".
    const QString subject = description.sliced(ofEngine.size());
    if (const auto found = words.find(number); found != words.end()) return found->second.toString() + subject;
    const QString expected = u"Expected '"_s;
    // Slicing one character early keeps the opening quote: "Expected ')'" becomes "Burada ')'
    // olmalı".
    return ofEngine.startsWith(expected) ? u"Burada %1 olmalı"_s.arg(ofEngine.sliced(expected.size() - 1)) + subject
                                         : description;
}
