namespace Duzu;

/// <summary>The names are part of file names and stored keys; they stay as they are spelled.</summary>
public enum Languages { NONE, ENGLISH, HINDI, BANGLA, ITALIAN, GERMAN, BAHASA, MALAY, PORTUGESE, BRAZIL_PORTUGESE, ARABIC, URDU, SPANNISH, FRENCH }

public enum LanguageDirection { LTR, RTL }

public static class LanguageTable
{
    /// <summary>Every language there is a choice of.</summary>
    public static IEnumerable<Languages> All => Enum.GetValues<Languages>().Where(l => l != Languages.NONE);

    /// <summary>As those who speak it call it.</summary>
    public static string OwnName(Languages language) => language switch
    {
        Languages.HINDI => "हिन्दी",
        Languages.BANGLA => "বাংলা",
        Languages.ITALIAN => "Italiano",
        Languages.GERMAN => "Deutsch",
        Languages.BAHASA => "Bahasa Indonesia",
        Languages.MALAY => "Bahasa Melayu",
        Languages.PORTUGESE => "Português",
        Languages.BRAZIL_PORTUGESE => "Português (Brasil)",
        Languages.ARABIC => "العربية",
        Languages.URDU => "اردو",
        Languages.SPANNISH => "Español",
        Languages.FRENCH => "Français",
        _ => "English",
    };

    public static string GetLangISOCode(Languages language) => language switch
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
