/*
 * Decides whether the signed-in player may have an offer or a grant. ClientConditionsParser turns
 * a JSON node into ClientConditions, where null stands for a condition that wasn't given.
 * ClientConditionsEvaluator then skips what is null or an empty list, and hands each remaining
 * value to its test in ClientGeneralConditions; the first one that fails settles the answer. A new
 * condition therefore needs a property, a line in the parser, a test and a line in the evaluator.
 */
namespace Duzu;

/// <summary>Whom an offer or a grant is for. What isn't set admits everybody.</summary>
public sealed class ClientConditions
{
    public CountryByMapCondition? CountryByMap { get; init; }
    public List<string>? InstallOS { get; init; }
    public int? ClientVersion { get; init; }
    public int? UnlockLevel { get; init; }
    public Range? LevelRange { get; init; }
    public Range? WalletRange { get; init; }
    public List<string>? CountriesExcluded { get; init; }
    public List<string>? CountriesIncluded { get; init; }

    /// <summary>Countries by their code; a country counts only when its value is 1.</summary>
    public sealed record CountryByMapCondition(Dictionary<string, int> Include, Dictionary<string, int> Exclude);

    /// <summary>
    /// Min belongs to the range; whether Max does is up to the test: it does for levels, but not
    /// for coins.
    /// </summary>
    public sealed record Range(long Min, long Max);
}

public static class ClientConditionsParser
{
    /// <summary>Reads conditions; null for a node that isn't there.</summary>
    public static ClientConditions? FromJsonNode(JSONNode? node) => node is not { Exists: true } ? null : new()
    {
        CountryByMap = node["CountryByMap"] is { Exists: true } map ? new(Maps.Ints(map["include"]), Maps.Ints(map["exclude"])) : null,
        InstallOS = Texts(node["InstallOS"]),
        ClientVersion = Number(node["ClientVersion"]),
        UnlockLevel = Number(node["UnlockLevel"]),
        LevelRange = Range(node["LevelRange"]),
        WalletRange = Range(node["WalletRange"]),
        CountriesExcluded = Texts(node["CountriesExcluded"]),
        CountriesIncluded = Texts(node["CountriesIncluded"]),
    };

    /// <summary>
    /// Anything but an array counts as not given, and so admits everybody.
    /// </summary>
    private static List<string>? Texts(JSONNode node) => node.IsArray ? [.. node.Texts()] : null;
    /// <summary>
    /// A missing node must become null rather than 0, because 0 would be a condition that is set: a
    /// ClientVersion of 0 already shuts everybody out.
    /// </summary>
    private static int? Number(JSONNode node) => node.Exists ? node.Int : null;
    private static ClientConditions.Range? Range(JSONNode node) => node.Exists ? new(node["min"].Long, node["max"].Long) : null;
}

/// <summary>One test for each condition.</summary>
public static class ClientGeneralConditions
{
    /// <summary>
    /// A country missing from a map reads as 0. With DE at 1 in Include, a player from FR fails; so
    /// does one from DE once Exclude has DE at 1 too. An empty Include admits nobody.
    /// </summary>
    public static bool CheckCountryByMap(UserModel user, ClientConditions.CountryByMapCondition value) =>
        value.Include.GetValueOrDefault(user.CountryCode) == 1 && value.Exclude.GetValueOrDefault(user.CountryCode) != 1;

    /// <summary>
    /// Looks at the installation rather than at the player, who is passed only to fit the
    /// evaluator's delegate.
    /// </summary>
    public static bool CheckInstallOS(UserModel user, List<string>? value) => value?.Contains(Utils.GetInstallOs()) == true;
    public static bool CheckUnlockLevel(UserModel user, int value) => user.Level >= value;
    public static bool CheckLevelRange(UserModel user, ClientConditions.Range value) => value.Min <= user.Level && user.Level <= value.Max;
    /// <summary>
    /// Max is left out, so ranges can adjoin: 1000 coins fall into 1000 to 5000, but not into 0 to
    /// 1000.
    /// </summary>
    public static bool CheckWalletRange(UserModel user, ClientConditions.Range value) => value.Min <= user.Coins && user.Coins < value.Max;
    /// <summary>
    /// A null list excludes nobody here, whereas in the test for included countries it admits
    /// nobody.
    /// </summary>
    public static bool CheckCountriesExcluded(UserModel user, List<string>? value) => value?.Contains(user.CountryCode) != true;
    public static bool CheckCountriesIncluded(UserModel user, List<string>? value) => value?.Contains(user.CountryCode) == true;
}

public static class ClientConditionsEvaluator
{
    /// <summary>Whether the signed-in player meets all conditions. A condition on the client's version has no test: nobody meets it.</summary>
    public static bool DoesUserMatchAllConditions(ClientConditions? conditions)
    {
        // No conditions admit even when nobody is signed in.
        if (conditions == null) return true;
        var user = UserController.GetCurrentUser();
        // The value is looked at before the user, so conditions that aren't set pass without a
        // player, while one that is set fails. Boxing an int? gives null or a plain int, which is
        // why the cast to T works for UnlockLevel.
        bool Passes<T>(object? value, Func<UserModel, T, bool> check) => value is null or List<string> { Count: 0 } || user != null && check(user, (T)value);

        return conditions.ClientVersion == null
            && Passes<ClientConditions.CountryByMapCondition>(conditions.CountryByMap, ClientGeneralConditions.CheckCountryByMap)
            && Passes<List<string>>(conditions.InstallOS, ClientGeneralConditions.CheckInstallOS)
            && Passes<int>(conditions.UnlockLevel, ClientGeneralConditions.CheckUnlockLevel)
            && Passes<ClientConditions.Range>(conditions.LevelRange, ClientGeneralConditions.CheckLevelRange)
            && Passes<ClientConditions.Range>(conditions.WalletRange, ClientGeneralConditions.CheckWalletRange)
            && Passes<List<string>>(conditions.CountriesExcluded, ClientGeneralConditions.CheckCountriesExcluded)
            && Passes<List<string>>(conditions.CountriesIncluded, ClientGeneralConditions.CheckCountriesIncluded);
    }
}
