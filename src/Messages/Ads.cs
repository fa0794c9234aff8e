using System.Security.Cryptography;
using System.Text;

namespace Duzu;

/// <summary>The reward for a clip at one place. It's empty where the feature that has the place knows the reward.</summary>
public sealed class AdPlacement
{
    public long coins, cash;
    /// <summary>By how many minutes the clip shortens a chest's time.</summary>
    public int minutes;
}

/// <summary>The clips for free coins.</summary>
public sealed class RewardedVideoData
{
    public string placementName = "";
    public int viewCount;
    public RewardedAdsConfig? rwdAdsConfig;
    /// <summary>The place whose clips count for the ladder of clips.</summary>
    public string AdsMileStonePlacement = "";
}

public sealed class RewardedAdsConfig
{
    public int viewCount;
    /// <summary>Seconds after the last free clip until all are available again; 0 when a login makes them available.</summary>
    public long cool_time;
}

/// <summary>The login's part about clips.</summary>
public sealed class AdsLogin
{
    public RewardedVideoData offerwallData = new();
    /// <summary>The reward of a clip: coins at the place for free coins, cash at the place for free cash.</summary>
    public long ads_reward, cashOnAdsReward;
    /// <summary>How many clips the player has seen today, by place, and the limits for a day.</summary>
    public Dictionary<string, int> adsShownCount = [];
    public Dictionary<string, int>? maxAdsShowLimit;
    public Dictionary<string, AdPlacement> ads = [];
    public CashOnAdsSurfacing? cashOnAdsSurfacing;
    /// <summary>
    /// The names under which advertisers bid for strips, for clips between games, and for clips with a reward; empty when the client knows them.
    /// </summary>
    public string apsBannerSlot = "", apsInterstitialSlot = "", apsRewardedSlot = "";
    /// <summary>Kinds that this player doesn't get: clips for a reward, clips that come by themselves, and strips above the table.</summary>
    public bool blockRewarded, blockInterstitial, blockBanner;
}

/// <summary>How the offer of a clip for cash behaves.</summary>
public sealed class CashOnAdsSurfacing
{
    /// <summary>Seconds until the offer can be closed.</summary>
    public int delayCloseButton;
}

/// <summary>The ids of ad units, which are asked for an ad one after the other.</summary>
public sealed class BidFloorConfig
{
    public List<string> interstitial = [], rewarded = [];
    /// <summary>A number that changes with the lists of ad units.</summary>
    public int asUnitsKey;
}

/// <summary>The extended login's part about advertisers.</summary>
public sealed class BidFloorLogin
{
    public int bidFloorExpVariant, bidFloorConfigVersion;
    public BidFloorConfig? bidFloorConfig;
    public bool isUserEligibleForInmobiAds;
}

/// <summary>Reports that a clip was watched to its end. Each session pays once, however often it's reported.</summary>
public sealed class WatchedClip
{
    public string appUserId = "", client_version = "", InstanceId = "-1", rewardSessionId = "";
    [OfMoment] public string clientTimestamp = "", signature = "", customParams = "";

    /// <param name="key">The player's own key: one within the program would be the same for everybody.</param>
    public static WatchedClip Of(string pid, string key, string version, long now, IReadOnlyDictionary<string, string> about) => new()
    {
        appUserId = pid, client_version = version, rewardSessionId = about["guid"], clientTimestamp = $"{now}",
        signature = RewardSignatureUtil.HmacSha256(Signed(pid, about["guid"], $"{now}"), key),
        customParams = AesEncryptionHelper.Encrypt(Records.Write(about), AesEncryptionHelper.KeyOf(key)),
    };

    private static string Signed(string pid, string session, string time) => $"{pid}|{session}|{time}";

    /// <summary>The details of the clip; null when the report isn't signed with the player's key.</summary>
    public Dictionary<string, string>? Open(string pid, string key)
    {
        var signature = RewardSignatureUtil.HmacSha256(Signed(pid, rewardSessionId, clientTimestamp), key);
        if (!CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(signature), Encoding.UTF8.GetBytes(this.signature))) return null;
        var about = Records.Read<Dictionary<string, string>>(JSONNode.ParseOrNone(AesEncryptionHelper.Decrypt(customParams, AesEncryptionHelper.KeyOf(key))));
        return about.GetValueOrDefault("guid") == rewardSessionId ? about : null;
    }
}

public static class RewardSignatureUtil
{
    public static string HmacSha256(string data, string key) =>
        Convert.ToBase64String(HMACSHA256.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(data)));
}

/// <summary>AES in CBC mode; an encrypted text begins with its initialisation vector.</summary>
public static class AesEncryptionHelper
{
    private const int VectorLength = 16;

    public static byte[] KeyOf(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));

    public static string Encrypt(string plainText, byte[] key)
    {
        using var aes = Aes.Create();
        (aes.Key, aes.IV) = (key, RandomNumberGenerator.GetBytes(VectorLength));
        return Convert.ToBase64String([.. aes.IV, .. aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), aes.IV)]);
    }

    /// <summary>Decrypts a text; empty when it wasn't encrypted with that key.</summary>
    public static string Decrypt(string text, byte[] key)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        try
        {
            var all = Convert.FromBase64String(text);
            return all.Length <= VectorLength ? "" : Encoding.UTF8.GetString(aes.DecryptCbc(all.AsSpan(VectorLength), all.AsSpan(0, VectorLength)));
        }
        catch (Exception exception) when (exception is FormatException or CryptographicException) { return ""; }
    }
}
