namespace Duzu;

/// <summary>What the extended login says of who may well pay: they are shown offers in place of clips between games.</summary>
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
    /// <summary>Whom that is for: by what their clips have brought, and without regard to it.</summary>
    [Key("EcpmConditions")] public JSONNode? conditionsEcpm;
    [Key("iapCondition")] public JSONNode? conditionsIap;
}

/// <summary>What the best clip of a player has brought at least, in millionths of a dollar.</summary>
public sealed class EcpmAdValues
{
    public long RewardedAdValue, InterstialAdsValue;
}

/// <summary>What holds for players who came from somewhere.</summary>
public sealed class MediaSourceInfo
{
    /// <summary>Whether the player sees no banners.</summary>
    public bool blockInterstitialAd;
}
