using System.Globalization;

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

    /// <summary>Whether its sentences run from right to left.</summary>
    public static bool RunsLeft(Languages language) => language is Languages.ARABIC or Languages.URDU;

    private static readonly (NumberFormatInfo, NumberFormatInfo) english_ = Separate(",", "."), latin_ = Separate(".", ","), spaced_ = Separate("\u00a0", ",");

    /// <summary>How a language separates thousands and decimals.</summary>
    /// <param name="language">The reader's.</param>
    /// <param name="indian">In lakhs and crores: 12,34,567.</param>
    public static NumberFormatInfo Numbers(Languages language, bool indian = false)
    {
        var (threes, lakhs) = language switch
        {
            Languages.GERMAN or Languages.ITALIAN or Languages.SPANNISH or Languages.BRAZIL_PORTUGESE or Languages.BAHASA => latin_,
            Languages.FRENCH or Languages.PORTUGESE => spaced_,
            _ => english_,
        };
        return indian ? lakhs : threes;
    }

    /// <summary>"7,99 $".</summary>
    public static bool HasCurrencyLast(Languages language) =>
        language is Languages.GERMAN or Languages.ITALIAN or Languages.SPANNISH or Languages.PORTUGESE or Languages.FRENCH;

    private static (NumberFormatInfo, NumberFormatInfo) Separate(string thousands, string decimals)
    {
        NumberFormatInfo Grouped(params int[] sizes) =>
            new() { NumberGroupSizes = sizes, NumberGroupSeparator = thousands, NumberDecimalSeparator = decimals };
        return (Grouped(3), Grouped(3, 2));
    }
}
