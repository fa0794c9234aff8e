namespace Duzu;

/// <summary>The names are part of file names and stored keys; they stay as they are spelled.</summary>
public enum Languages { NONE, ENGLISH, HINDI, BANGLA, ITALIAN, GERMAN, BAHASA, MALAY, PORTUGESE, BRAZIL_PORTUGESE, ARABIC, URDU, SPANNISH, FRENCH }

public enum LanguageDirection { LTR, RTL }

public static class LanguageTable
{
    public static string IsoCode(Languages language) => language switch
    {
        Languages.HINDI => "hi",
        Languages.BANGLA => "bn",
        Languages.ITALIAN => "it",
        Languages.GERMAN => "de",
        Languages.BAHASA => "id",
        Languages.MALAY => "ms",
        Languages.PORTUGESE => "pt",
        Languages.BRAZIL_PORTUGESE => "pt-BR",
        Languages.ARABIC => "ar",
        Languages.URDU => "ur",
        Languages.SPANNISH => "es",
        Languages.FRENCH => "fr",
        _ => "en",
    };
}
