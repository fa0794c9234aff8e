namespace Duzu;

public sealed class Country
{
    /// <summary>The two-letter code, which also names the flag.</summary>
    public string id = "";
    /// <summary>The three-letter code, by which leaderboards go.</summary>
    public string id2 = "";
    /// <summary>The English name; players see <see cref="Token"/>.</summary>
    public string name = "", icon = "";
    public int order = 999;

    public string Token => "COUNTRY_" + id;
}

/// <summary>The countries that players can choose from.</summary>
public sealed class CountriesConfiguration
{
    private const string Anywhere = "GLO";

    public int version;
    public List<Country> countries = [];

    private Dictionary<string, Country>? map_, map2_;

    private static readonly Lazy<CountriesConfiguration> shipped_ = new(() => Records.Read<CountriesConfiguration>(Resources.ReadText(
        "Localizations/Countries", ".json")));

    /// <summary>The list that comes with the game.</summary>
    public static CountriesConfiguration Shipped => shipped_.Value;

    private Dictionary<string, Country> CountryMap => map_ ??= countries.ToDictionary(country => country.id);
    private Dictionary<string, Country> CountryMap2 =>
        map2_ ??= countries.Where(country => country.id2.Length > 0).DistinctBy(country => country.id2).ToDictionary(country => country.id2);

    /// <summary>
    /// Finds a country by its short or long code, or by its English name, as servers have it; otherwise gives the entry that stands for all countries.
    /// </summary>
    public Country GetCountryById(string? id) => CountryMap.GetValueOrDefault(id ?? "") ?? CountryMap2.GetValueOrDefault(id ?? "")
        ?? countries.Find(country => country.name.Equals(id, StringComparison.OrdinalIgnoreCase)) ?? CountryMap[Anywhere];

    /// <summary>Puts a country first and the others in their order.</summary>
    public void Sort(Country country) => countries.Sort(new CountryComparer(country));

    public sealed class CountryComparer(Country top) : IComparer<Country>
    {
        public int Compare(Country? x, Country? y)
        {
            if (x == y) return 0;
            if (x == null || y == null) return x == null ? -1 : 1;
            if (x == top) return -1000;
            if (y == top) return 1000;
            return x.order != y.order ? x.order.CompareTo(y.order) : string.CompareOrdinal(Place(x), Place(y));
        }

        /// <summary>The name by which a country is sorted: the one that players see. Österreich stands among those with O.</summary>
        private static string Place(Country country)
        {
            var text = LanguageManager.Instance.GetText(country.Token);
            var accent = "ÅÄÁÉÍÎÖÓÜ".IndexOf(text[0], StringComparison.Ordinal);
            return accent < 0 ? text : "AAAEIIOOU"[accent] + text[1..];
        }
    }
}
