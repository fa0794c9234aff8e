namespace Duzu;

/// <summary>The server's answers about the player, on their way to the features: each hears of them through its <see cref="Feature"/>.</summary>
public static class LoginSteps
{
    /// <summary>What features say when the player signs in: mostly which version of a document they have.</summary>
    public static AnswerSteps<Dictionary<string, string>> Params { get; } = new();
    /// <summary>Every record of the player: first the one that this device remembers, then the server's.</summary>
    public static AnswerSteps<UserGetResponse> Login { get; } = new();
    /// <summary>Steps after those of <see cref="Login"/>, once in a login: no better record is on its way.</summary>
    public static AnswerSteps<UserGetResponse> Settled { get; } = new();
    /// <summary>The data that nobody waits for, some seconds after the login.</summary>
    public static AnswerSteps<UserGetExtendedResponse> Extended { get; } = new();
    /// <summary>What features say when the data of <see cref="Extended"/> is asked for.</summary>
    public static AnswerSteps<Dictionary<string, string>> ExtendedParams { get; } = new();
    /// <summary>The receipts, which the server gives after games and purchases.</summary>
    public static AnswerSteps<ReceiptGetResponse> Receipt { get; } = new();
    /// <summary>What features say when a receipt is asked for.</summary>
    public static AnswerSteps<Dictionary<string, string>> ReceiptParams { get; } = new();
    /// <summary>What a purchase has changed.</summary>
    public static AnswerSteps<PurchaseResult> Purchased { get; } = new();
    public static AnswerSteps<RefreshRewardsResponse> Refreshed { get; } = new();

    public static readonly bool OfFeatures = FeatureList.Join((feature, name) =>
    {
        Params.Add(feature.AddLoginParams, name: name);
        Login.Add(feature.OnLogin, feature.LoginOrder, name);
        Settled.Add(feature.OnSettled, feature.LoginOrder, name);
        ExtendedParams.Add(feature.AddExtendedParams, name: name);
        Extended.Add(feature.OnExtendedLogin, name: name);
        ReceiptParams.Add(feature.AddReceiptParams, name: name);
        Receipt.Add(feature.OnReceipt, name: name);
        Purchased.Add(feature.OnPurchase, name: name);
        Refreshed.Add(feature.OnRefreshedRewards, name: name);
        foreach (var row in feature.Rows.OfType<ILoginRow>()) row.Join(name);
    });

    /// <summary>What the server says of a feature under a key of its own: at each login and, where a receipt has it, after games and purchases.</summary>
    public static void Told<T>(string key, Action<T> take, string needs, string feature) where T : new()
    {
        void Hear(SharedAnswer news)
        {
            if (news.Node[key] is { Exists: true } told && (needs.Length == 0 || told[needs].Count > 0)) take(Records.Read<T>(told));
        }
        Receipt.Add(Hear, name: feature);
        Purchased.Add(Hear, name: feature);
        Login.Add(answer => { if (!answer.OfflineUser) take(Records.Read<T>(answer.user.Node[key])); }, name: feature);
    }
}
