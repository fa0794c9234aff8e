namespace Duzu.Backend;

/// <summary>What the back end does for one feature: a class in the feature's folder, which needn't be registered. Its constructor may take services.</summary>
public abstract class Feature
{
    public virtual void Map(Routes routes) { }
    /// <summary>Adds to what a player is told at login, and may give them something.</summary>
    public virtual void OnLogin(ApiCall call, JSONNode user) { }
    /// <summary>Adds to the login's answer, beside the player's own data.</summary>
    public virtual void OnLoginAnswer(ApiCall call, JSONNode answer) { }
    /// <summary>Adds to the extended login, for which the client asks once the lobby is open.</summary>
    public virtual void OnExtendedLogin(ApiCall call, JSONNode answer) { }
    /// <summary>Adds to what anybody may know of a player.</summary>
    public virtual void OnProfile(Player player, JSONNode profile) { }
    /// <summary>How a player's name shines for everybody: "gold" or "diamond"; empty when it doesn't.</summary>
    public virtual string FindNameLook(string pid) => "";
    /// <summary>Which league the player is in; 0 without one.</summary>
    public virtual int FindLeague(string pid) => 0;
    /// <summary>Told, within the same change, when the player has come into another league.</summary>
    public virtual void OnLeague(string pid, int league) { }
    /// <summary>Whether somebody who wants to sit down at an online table is allowed to.</summary>
    public virtual bool MayPlay(string pid) => true;
    public virtual void OnReceipt(ApiCall call, JSONNode receipt) { }
    /// <summary>Adds what events bring now; the client asks for it when it has noticed that events have changed.</summary>
    public virtual void OnRefreshedRewards(ApiCall call, JSONNode answer) { }
    /// <summary>Adds how far the player's tasks are, to answers of calls that may count for tasks.</summary>
    public virtual void OnTaskProgress(string pid, TaskProgress progress) { }
    /// <summary>
    /// What is in a pack that the feature sells for money; null for packs of other features. A player who has paid may ask long after it was on sale.
    /// </summary>
    public virtual Reward? FindPack(string id) => null;
    /// <summary>
    /// What a paid order brings; null for packs of other features. Override it where a pack isn't the same for everybody, or where buying it changes something:
    /// it runs within the change that gives the order.
    /// </summary>
    public virtual IReadOnlyList<Reward>? Sell(Order order) => FindPack(order.Pack) is { } contents ? [contents] : null;
    /// <summary>Sells something for coins or cash: pays for it, gives it, and answers the client; null for what other features sell.</summary>
    public virtual object? Sell(ApiCall call, PurchaseWithGameCurrency asked) => null;
    /// <summary>Told, within the same change, when the store has just given cash away.</summary>
    public virtual void OnStoreCash(ApiCall call, long cash) { }
    /// <summary>Told, within the same change, when the player has done something outside a game that counts for tasks.</summary>
    public virtual void OnDeed(string pid, QuestDeed deed) { }
    /// <summary>
    /// Told, within the same change, when a clip was watched for something that only its feature can give. False for clips of other features.
    /// </summary>
    /// <param name="call">Takes the rewards that the clip brings.</param>
    /// <param name="placement">Where the clip was shown.</param>
    /// <param name="parameters">What the client said of the clip, such as "bucketId".</param>
    public virtual bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters) => false;
    /// <summary>Adds what a purchase has changed: the client's features hear of it, as they do of receipts.</summary>
    /// <param name="call">Has what was in the pack.</param>
    /// <param name="pack">What was bought.</param>
    /// <param name="result">Takes the feature's keys. A "rewardType" says what kind of thing it was.</param>
    public virtual void OnPurchase(ApiCall call, string pack, JSONNode result) { }
    /// <summary>Adds what a thing that was bought for coins or cash has changed.</summary>
    public virtual void OnThingBought(ApiCall call, JSONNode answer) { }
    /// <summary>Told when an online game of the player's begins.</summary>
    public virtual void OnGameStarts(string pid, Perks perks) { }
    /// <summary>Whether power-ups cost the player nothing for a time. Asked as a game begins, and again when the player may have bought it since.</summary>
    public virtual bool HasFreePowerUps(string pid) => false;
    /// <summary>Told, within the same change, when a paid order has just been given for the first time.</summary>
    /// <param name="call">Has what was in the pack, and takes further rewards.</param>
    /// <param name="pack">What was bought.</param>
    public virtual void OnOrderGiven(ApiCall call, string pack) { }
    /// <summary>
    /// Told when a game is over, within the change that pays the prize. What the player hears of it with the result goes into <see cref="GameResult.Win"/>. Of
    /// a game that the player has left, only features with <see cref="HearsOfAllGames"/> are told.
    /// </summary>
    public virtual void OnGameFinished(GameResult result) { }
    /// <summary>Whether the feature is told also of games that the player has left, because it keeps count of games and pays nothing for them.</summary>
    public virtual bool HearsOfAllGames => false;
    /// <summary>Told when a game broke off, with the back end or by itself, and the bet has just been given back.</summary>
    public virtual void OnGameBroken(string pid, string room, long bet) { }
    /// <summary>Told when an online game among strangers has ended for a player, or they have left it, and nothing of their stake comes back.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="table">The table's id.</param>
    /// <param name="game">The id of the game at that table.</param>
    /// <param name="coins">The coins that are lost.</param>
    /// <param name="told">What the player hears of the end; the feature may add to it.</param>
    public virtual void OnStakeLost(string pid, string table, string game, long coins, GameExitData told) { }
    /// <summary>The factor for all experience that a player gets outside games.</summary>
    public virtual int XpFactorFor(string pid) => 1;
    /// <summary>Coins for each level that a player reaches.</summary>
    public virtual long LevelUpCoins => 0;
    /// <summary>The feature's part at an online table of a kind; null when it has none.</summary>
    public virtual TableFeature? JoinTable(TableKind kind) => null;
    /// <summary>Deletes what the feature keeps of a player, but for rows with the player's id, which go by themselves.</summary>
    public virtual void OnAccountDeleted(string pid) { }
}

/// <summary>What somebody has paid for, and what they have chosen from it.</summary>
/// <param name="PaidAt">When it was paid: the player gets what the pack promised at that time.</param>
public sealed record Order(string Pid, string Pack, IReadOnlyList<CustomBundleSelectedItem> Chosen, DateTimeOffset PaidAt);

/// <summary>
/// Marks a class of which there is a single instance. Constructors may ask for the class, or for an interface of the back end that it implements.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ServiceAttribute : Attribute;

/// <summary>All features there are.</summary>
[Service]
public sealed class Features(IServiceProvider services, Database database, ILogger<Feature> log)
{
    // Created only when they are first asked for: features use services that tell features.
    private readonly Lazy<Feature[]> all_ = new(() => [.. services.GetServices<Feature>()]);

    public static void Register(IServiceCollection services)
    {
        foreach (var type in typeof(Feature).Assembly.GetTypes())
            if (type.IsDefined(typeof(ServiceAttribute), false))
            {
                services.AddSingleton(type);
                foreach (var face in type.GetInterfaces())
                    if (face.Assembly == type.Assembly) services.AddSingleton(face, provider => provider.GetRequiredService(type));
            }
            else if (type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract) services.AddSingleton(typeof(Feature), type);
    }

    public void Map(Routes routes)
    {
        foreach (var feature in all_.Value) feature.Map(routes);
    }

    /// <summary>What is in a pack that somebody has paid for; null when nobody sells it.</summary>
    public IReadOnlyList<Reward>? Sell(Order order) => all_.Value.Select(feature => feature.Sell(order)).FirstOrDefault(contents => contents != null);

    public object? Sell(ApiCall call, PurchaseWithGameCurrency asked) =>
        all_.Value.Select(feature => feature.Sell(call, asked)).FirstOrDefault(answer => answer != null);

    public long LevelUpCoins => all_.Value.Select(feature => feature.LevelUpCoins).Max();
    public int XpFactorFor(string pid) => all_.Value.Select(feature => feature.XpFactorFor(pid)).Max();

    public TableFeature[] JoinTable(TableKind kind) => [.. all_.Value.Select(feature => feature.JoinTable(kind)).OfType<TableFeature>()];

    public bool HasFreePowerUps(string pid) => all_.Value.Any(feature => feature.HasFreePowerUps(pid));

    public bool MayPlay(string pid) => all_.Value.All(feature => feature.MayPlay(pid));

    public string FindNameLook(string pid)
    {
        var look = "";
        Tell(feature => { if (look.Length == 0) look = feature.FindNameLook(pid); });
        return look;
    }

    public int FindLeague(string pid)
    {
        var league = 0;
        Tell(feature => league = Math.Max(league, feature.FindLeague(pid)));
        return league;
    }

    public bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters) =>
        all_.Value.Any(feature => feature.OnClip(call, placement, parameters));

    /// <summary>Tells something to all features. When one fails, its changes are taken back, and the others are told all the same.</summary>
    public void Tell(Action<Feature> news) => database.Change(() =>
    {
        foreach (var feature in all_.Value)
        {
            try { database.Part(() => news(feature)); }
            catch (Exception exception) when (exception is not Database.NeedsChange) { log.LogError(exception, "{Feature} failed", feature.GetType().Name); }
        }
    });
}
