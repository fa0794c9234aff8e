using System.Globalization;

namespace Duzu;

public static partial class Utils
{
    /// <summary>A step of the compact form: its words, and below which number it has two decimals instead of one.</summary>
    private sealed record Step(double From, string Full, string Short, double TwoDecimalsBelow = double.MaxValue);

    private static readonly Step[] indianSteps_ = [new(1e7, " Crore", " Cr", 1e9), new(1e5, " Lakh", " L"), new(1e3, " Thousand", " K")];
    private static readonly Step[] steps_ = [new(1e9, " Billion", " B", 99_999_997_952), new(1e6, " Million", " M", 1e8), new(1e3, " Thousands", " K")];

    private static NumberFormatInfo Style(bool indian = false) => LanguageTable.Numbers(TWLanguageManager.Instance.Language, indian);

    /// <summary>The currency of the player's country.</summary>
    internal static string CurrencySymbol => UserController.GetCurrentUser()?.GetLocaleCurrencySymbol() ?? (GetDeviceCountryCode() == "IN" ? "₹" : "$");

    private static bool IsIndian(string numberFormating) => (numberFormating == "" ? UserModel.GetLocale() : numberFormating) == "IND";

    /// <summary>A short text of a whole number: 1.23 M, 1.5 K, 999.</summary>
    /// <param name="num">The number.</param>
    /// <param name="compress">Whether numbers from a million on are shortened (the Indian way from 100,000 on); those above a billion always are.</param>
    /// <param name="currencySymbol">Whether the currency's sign stands before the number.</param>
    /// <param name="compressToK">Whether numbers from a thousand on are shortened, too.</param>
    /// <param name="minDecimalPoints">The least decimals of a compressed number.</param>
    /// <param name="maxDecimalPoints">The most decimals of a compressed number.</param>
    /// <param name="fullEng">"Million" instead of "M".</param>
    /// <param name="numberFormating">"IND" groups and names numbers the Indian way; empty is the device's way.</param>
    /// <param name="spaceForCompression">Whether there is a space between number and suffix.</param>
    public static string GetLocaleNumber(long num, bool compress = true, bool currencySymbol = false, bool compressToK = false, int minDecimalPoints = 0,
        int maxDecimalPoints = 2, bool fullEng = false, string numberFormating = "US", bool spaceForCompression = true)
    {
        var indian = IsIndian(numberFormating);
        var symbol = currencySymbol ? CurrencySymbol : "";
        var single = (float)num;
        if (!compress && single <= 1e9f) return symbol + Grouped(num, 0, indian);
        var step = FindStep(single, compressToK, indian);
        if (step == null) return symbol + Grouped(num, 0, indian);
        var decimals = single < step.TwoDecimalsBelow ? 2 : 1;
        var (value, shown) = Decimals(TruncateDecimals(single / (float)step.From, decimals), decimals, minDecimalPoints, maxDecimalPoints, TruncateDecimals);
        var suffix = fullEng ? step.Full : step.Short;
        return symbol + Grouped(value, shown, indian) + (spaceForCompression ? suffix : suffix.TrimStart());
    }

    /// <summary>A short number for places with little room, at a table above all: 9,999, but 12.5 K.</summary>
    public static string GetShortNumber(long num, int maxDecimalPoints = 1) =>
        GetLocaleNumber(num, compressToK: num >= 10_000, maxDecimalPoints: maxDecimalPoints);

    /// <summary>
    /// A short text of a number with a fraction, formed as for whole numbers. The fraction shows only once the number is shortened: 1.25 M, but 5 for 4.99.
    /// </summary>
    public static string GetLocaleNumber(double num, bool compress = true, bool currencySymbol = false, bool compressToK = false, bool removeSpace = false,
        int minDecimalPoints = 0, int maxDecimalPoints = 2, bool fullEng = false, string numberFormating = "US")
    {
        var indian = IsIndian(numberFormating);
        var symbol = currencySymbol ? CurrencySymbol : "";
        var step = compress || num > 1e9 ? FindStep(num, compressToK, indian) : null;
        if (step == null) return symbol + Grouped(num, 0, indian);
        var (value, shown) = Decimals(TruncateDecimals(num / step.From, 2), 2, minDecimalPoints, maxDecimalPoints, TruncateDecimals);
        var suffix = fullEng ? step.Full : step.Short;
        return symbol + Grouped(value, shown, indian) + (removeSpace && suffix.Length == 2 && suffix != " L" ? suffix.TrimStart() : suffix);
    }

    private static Step? FindStep(double num, bool compressToK, bool indian) =>
        Array.Find(indian ? indianSteps_ : steps_, step => num >= step.From && (step.From > 1e3 || compressToK));

    private static (double Value, int Shown) Decimals<T>(T value, int decimals, int least, int most, Func<T, int, T> truncate)
        where T : System.Numerics.INumber<T>
    {
        if (T.IsInteger(value)) decimals = 0;
        decimals = Math.Max(decimals, least);
        if (most < decimals) (decimals, value) = (most, truncate(value, most));
        return (double.CreateChecked(value), decimals);
    }

    private static string Grouped(double num, int decimals, bool indian) => num.ToString($"N{decimals}", Style(indian));
    private static string Grouped(long num, int decimals, bool indian) => num.ToString($"N{decimals}", Style(indian));

    /// <summary>A number that came as a text, with the decimal point or comma of the player's language.</summary>
    internal static string GetWritten(string number) => number.Replace(".", Style().NumberDecimalSeparator);

    /// <summary>A number with a fraction, as a chance or a factor: 2.5, 12.</summary>
    public static string GetDecimals(double num, int most = 2) => num.ToString("0." + new string('#', most), Style());

    /// <summary>A price to the cent, with its currency's sign: "$4.99" or "4,99 $".</summary>
    public static string GetPrice(string symbol, double price)
    {
        var amount = Grouped(Math.Round(price, 2), Math.Round(price, 2) % 1 == 0 ? 0 : 2, false);
        return LanguageTable.HasCurrencyLast(TWLanguageManager.Instance.Language) ? $"{amount}\u00a0{symbol}" : symbol + amount;
    }

    // The small addition keeps 1.1, stored as 1.0999999, from becoming 1.09.
    public static float TruncateDecimals(float num, int decimals)
    {
        var power = MathF.Pow(10, decimals);
        return MathF.Truncate((num + .00001f) * power) / power;
    }

    public static double TruncateDecimals(double num, int decimals)
    {
        var power = MathF.Pow(10, decimals);
        return Math.Truncate((num + .00001) * power) / power;
    }

    /// <summary>The text of a player's points on a leaderboard; 0 for a player who hasn't been counted yet.</summary>
    public static string PointsOf(LeaguePlayerInfo player) => GetNewLocaleNumber(Math.Max(0, player.Points));

    /// <summary>A number in its shortest form: 1.234 M, 25 L, 123,456.</summary>
    public static string GetNewLocaleNumber(long num, string numberFormating = "")
    {
        var indian = IsIndian(numberFormating);
        return $"{num}".Length switch
        {
            7 when indian => BeautifyFormattedNumber(100, num / 1000, "L"),
            8 or 9 when indian => BeautifyFormattedNumber(100, num / 100_000, "Cr", 4),
            >= 7 and <= 9 => BeautifyFormattedNumber(1000, num / 1000, "M"),
            >= 10 and <= 12 => BeautifyFormattedNumber(1000, num / 1_000_000, "B"),
            >= 13 and <= 15 => BeautifyFormattedNumber(1000, num / 1_000_000_000, "a"),
            >= 16 and <= 18 => BeautifyFormattedNumber(1000, num / 1_000_000_000_000, "c"),
            > 18 => "",
            _ => Grouped(num, 0, false),
        };
    }

    public static string BeautifyFormattedNumber(int division, double num, string finalLetter, int maxlen = 5)
    {
        var text = (num / division).ToString(CultureInfo.InvariantCulture);
        if (text.Length > maxlen) text = text[..maxlen];
        if (text.Contains('.')) text = text.TrimEnd('0').TrimEnd('.');
        return $"{GetWritten(text)} {finalLetter}";
    }

    public static double ParseDouble(string? price)
    {
        if (double.TryParse(price, CultureInfo.InvariantCulture, out var value)) return value;
        TWLogger.Log($"Utils::ParseDouble {price}");
        TWLogger.LogException($"A configuration has a price that is no number: {price}");
        return 0;
    }
}
