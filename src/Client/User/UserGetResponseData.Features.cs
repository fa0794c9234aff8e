/*
 * Carries the login data for ads, promotion, inventory and the lobby as plain fields without
 * logic. Collections and JSON nodes start out empty, not null.
 */
namespace Duzu;

/// <summary>What the features around the game are told at login.</summary>
public sealed partial class UserGetResponseData
{
    // Ads
    public bool showAds, blockOpenStats, blockCountStats;
    /// <summary>
    /// Kept as raw JSON; the AdRevenue login step hands it on to be cached.
    /// </summary>
    public JSONNode adRevenueMeta = JSONNode.None;

    // Promotion and referral
    public string pacWinnerName = "";
    public PromoData popupData = new();
    public List<string> popupDataV2 = [];
    /// <summary>
    /// Starts at -1, so a 0 from the server can be told from no value.
    /// </summary>
    public int maxPopUpLobby = -1;
    public long time_remaining_in_next_collect;
    public string chest_name = "";
    public int piggy_wallet;
    [NonSerialized] public List<PiggyWalletConfig> piggy_wallet_config = [];
    public IosAttConfig iosAttConfig = new();
    public JSONNode questInventory = JSONNode.None, fragmentAssetProgress = JSONNode.None;
    public InventoryAssetUsed questAssetUsed = new();
    public Dictionary<string, Dictionary<string, string>> InventoryPackOverrideMapping = [];
    public int downloadManagerLimit;
    public List<int> lobbyBtnOrder = [];
    public long levelUpCoins;
    public bool enableInGameDownload;
}
