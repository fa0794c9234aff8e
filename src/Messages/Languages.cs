using System.Globalization;

namespace Duzu;

/// <summary>
/// The languages of the game. Names and numbers stay as they are: names are part of file names and stored keys, numbers are kept by devices and back ends. A
/// new one comes last.
/// </summary>
public enum Languages { NONE, ENGLISH, HINDI, BANGLA, ITALIAN, GERMAN, BAHASA, MALAY, PORTUGESE, BRAZIL_PORTUGESE, ARABIC, URDU, SPANNISH, FRENCH }

public enum LanguageDirection { LTR, RTL }

public static class LanguageTable
{
    /// <param name="Code">The language's ISO code.</param>
    /// <param name="OwnName">The language's name in the language itself.</param>
    /// <param name="Thousands">The separator between groups of digits.</param>
    /// <param name="RunsLeft">Whether its sentences run from right to left.</param>
    /// <param name="HasCurrencyLast">Whether the currency stands behind the amount: "7,99 $".</param>
    private sealed record Row(Languages Language, string Code, string OwnName, string Thousands, string Decimals, bool RunsLeft = false,
        bool HasCurrencyLast = false)
    {
        public NumberFormatInfo Threes { get; } = Grouped(Thousands, Decimals, 3);
        /// <summary>Numbers in lakhs and crores: 12,34,567.</summary>
        public NumberFormatInfo Lakhs { get; } = Grouped(Thousands, Decimals, 3, 2);

        private static NumberFormatInfo Grouped(string thousands, string decimals, params int[] sizes) =>
            new() { NumberGroupSizes = sizes, NumberGroupSeparator = thousands, NumberDecimalSeparator = decimals };
    }

    private static readonly Dictionary<Languages, Row> rows_ = new Row[]
    {
        new(Languages.ENGLISH, "en", "English", ",", "."),
        new(Languages.HINDI, "hi", "हिन्दी", ",", "."),
        new(Languages.BANGLA, "bn", "বাংলা", ",", "."),
        new(Languages.ITALIAN, "it", "Italiano", ".", ",", HasCurrencyLast: true),
        new(Languages.GERMAN, "de", "Deutsch", ".", ",", HasCurrencyLast: true),
        new(Languages.BAHASA, "id", "Bahasa Indonesia", ".", ","),
        new(Languages.MALAY, "ms", "Bahasa Melayu", ",", "."),
        new(Languages.PORTUGESE, "pt", "Português", "\u00a0", ",", HasCurrencyLast: true),
        new(Languages.BRAZIL_PORTUGESE, "pt-BR", "Português (Brasil)", ".", ","),
        new(Languages.ARABIC, "ar", "العربية", ",", ".", RunsLeft: true),
        new(Languages.URDU, "ur", "اردو", ",", ".", RunsLeft: true),
        new(Languages.SPANNISH, "es", "Español", ".", ",", HasCurrencyLast: true),
        new(Languages.FRENCH, "fr", "Français", "\u00a0", ",", HasCurrencyLast: true),
    }.ToDictionary(row => row.Language);

    /// <summary>Every language there is a choice of.</summary>
    public static IEnumerable<Languages> All => Enum.GetValues<Languages>().Where(language => language != Languages.NONE);

    /// <summary>The row of a language. Who hasn't chosen one, or has one of a newer version, reads English.</summary>
    private static Row Of(Languages language) =>
        rows_[language != Languages.NONE && Enum.IsDefined(language) ? language : Languages.ENGLISH];

    public static string OwnName(Languages language) => Of(language).OwnName;
    public static string GetLangISOCode(Languages language) => Of(language).Code;
    public static bool RunsLeft(Languages language) => Of(language).RunsLeft;
    public static bool HasCurrencyLast(Languages language) => Of(language).HasCurrencyLast;

    /// <summary>How a language separates thousands and decimals.</summary>
    /// <param name="language">The reader's language.</param>
    /// <param name="indian">Whether digits are grouped in lakhs and crores.</param>
    public static NumberFormatInfo Numbers(Languages language, bool indian = false) => indian ? Of(language).Lakhs : Of(language).Threes;
}
