namespace Duzu;

/// <summary>
/// Offers players, for a while, the board of somebody else on which they have played. The server sends the offer with the end of the game, and at the next
/// login.
/// </summary>
public sealed class BoardShowOffController : AbstractController<BoardShowOffController>, IBundleProvider, IGameFeatureDataHandler
{
    private const string FeatureName = "boardSelector";

    private readonly Dictionary<string, BundlePackData> BundlePacks = [];
    private readonly List<BundlePackMetaData> BundlePackMetaDatas = [];

    public string FeatureKey => "igbs";
    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => "";

    protected override void Initialize() => BundleController.Instance.RegisterFeatureBundleProvider(FeatureName, this);
    internal static void Begin() => GameController.Instance.FeatureData.Register(Instance);

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        if (sourcePacketType == typeof(GameEndPacket)) onBundlePackReceived(featureData);
    }

    /// <summary>Tells the server of a board that the player might like to have.</summary>
    public void OnGameStart()
    {
        if (GameController.Instance.GetMyPlayer()?.GetSelectedBoardId() is { Length: > 0 } board
            && !InventoryController.Instance.IsInventoryIdOwned("board", board))
            GameController.Instance.SendPacket(new AssetSelectPacket(board, "board"), -1);
    }

    /// <param name="bundle">The bundle, with how it stands for the player.</param>
    public void onBundlePackReceived(JSONNode bundle)
    {
        if (DuzuCache.BoardShowOffFeatureToggleOn) Take([bundle]);
    }

    /// <summary>Stores the offers of a login. Offers that games have brought stay beside them until they end.</summary>
    /// <param name="featureBundles">Bundles by feature, each with how it stands for the player.</param>
    public void onUserLogin(JSONNode featureBundles) => Take(featureBundles[FeatureName], isNewer: true);

    /// <param name="isNewer">Whether the offers take the place of those that are known for the same bundles.</param>
    private void Take(IEnumerable<JSONNode> offers, bool isNewer = false)
    {
        foreach (var over in BundlePacks.Values.Where(pack => !BundleController.IsOn(pack) || BundleController.IsAnyItemInBundleOwned(pack)).ToArray())
            Remove(over.PackageId);
        foreach (var offer in offers)
        {
            var (pack, meta) = (Records.Read<BundlePackData>(offer), Records.Read<BundlePackMetaData>(offer));
            pack.ApplyMeta(meta, mergeMetaRewardsIntoItems: true);
            // Who has a part of the bundle already would pay for that once more.
            if (pack.PackageId.Length == 0 || BundleController.IsAnyItemInBundleOwned(pack)) continue;
            if (isNewer) Remove(pack.PackageId);
            if (BundlePacks.TryAdd(pack.PackageId, pack)) BundlePackMetaDatas.Add(meta);
        }
        Tell();
    }

    private static void Tell()
    {
        BundleController.Instance.InvalidateMergedBundleCaches();
        BundleController.Instance.FetchBundlePacks();
        BundleController.Instance.Tell();
    }

    /// <summary>The boards on offer; null when the player doesn't want to know of others' boards.</summary>
    public IReadOnlyDictionary<string, BundlePackData>? GetFeatureBundlePacks() => DuzuCache.BoardShowOffFeatureToggleOn ? BundlePacks : null;
    public IReadOnlyList<BundlePackMetaData>? GetFeatureBundleMetaPacks() =>
        DuzuCache.BoardShowOffFeatureToggleOn ? [.. BundlePackMetaDatas.Where(meta => !HoldsSeasonReward(BundlePacks[meta.PackageId]))] : null;

    /// <summary>Whether a bundle has what the season brings: nobody is asked to pay for that.</summary>
    private static bool HoldsSeasonReward(BundlePackData pack) =>
        pack.Items.Exists(item => TokkaraPassReward.Of(item) is { IsAssetReward: true } thing
            && RewardSources.IsGivenBy(DuzuFeature.TOKKARA_PASS, thing.type, thing.GetId()));

    public void OnBundlePurchased(string packageId)
    {
        if (Remove(packageId)) Tell();
    }

    private bool Remove(string packageId)
    {
        BundlePackMetaDatas.RemoveAll(meta => meta.PackageId == packageId);
        return BundlePacks.Remove(packageId);
    }
}

public sealed class BoardShowOffFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => BoardShowOffController.Instance.onUserLogin(answer.Node["featureBundles"]);
    public override void OnLobby(LobbyComponent lobby) => BoardShowOffController.Begin();
    public override IEnumerable<object> Rows => [new AtTable<AssetSelectAckPacket>(ProcessAssetSelectAck)];

    private static void ProcessAssetSelectAck(AssetSelectAckPacket answer)
    {
        if (answer.Bundle is { IsObject: true } bundle) BoardShowOffController.Instance.onBundlePackReceived(bundle);
    }
}
