namespace Duzu;

/// <summary>What the extended login says of players who may well pay: they see offers in place of clips between games.</summary>
public sealed class EcpmPotentialPayerLoginDataResponse
{
    public EcpmPotentialPayerLoginData? ecpmPotentialPayerConfig;
    [Key("blcokInterstitalAdInfoConfig")] public MediaSourceInfo? mediaSourceInfo;
}

public sealed class EcpmPotentialPayerLoginData
{
    public bool? EcpmEligible, iapEligible;
    /// <summary>In which group the player is, for statistics.</summary>
    public string? clientStatKey;
    /// <summary>The configuration, only when it has changed.</summary>
    public JSONNode config = JSONNode.None;
}

public sealed class EcpmPotentialPayerConfig
{
    [Key("client_data")] public EcpmClientData configData = new();
}

public sealed class EcpmClientData
{
    public EcpmAdValues? ecpmValues;
    [Key("AutoShowFrequencyPopup")] public AutoShowPopupFrequency? autoShowPopupFrequency;
    /// <summary>
    /// The conditions for offers in place of clips, for players whose clips have earned enough. <see cref="conditionsIap"/> has those for which it
    /// doesn't matter what clips have earned.
    /// </summary>
    [Key("EcpmConditions")] public JSONNode? conditionsEcpm;
    [Key("iapCondition")] public JSONNode? conditionsIap;
}

/// <summary>How much a player's best clip must have earned, in millionths of a dollar.</summary>
public sealed class EcpmAdValues
{
    public long RewardedAdValue, InterstialAdsValue;
}

/// <summary>Settings that depend on the advertisement that has brought the player to the game.</summary>
public sealed class MediaSourceInfo
{
    /// <summary>Whether the player sees no banners.</summary>
    public bool blockInterstitialAd;
}
