namespace Duzu;

/// <summary>What is sold for money.</summary>
public sealed class StoreConfiguration
{
    /// <summary>Names of the pictures.</summary>
    public List<string> PackSprites = [];
    public TW.ConfigItem[] PacksConfig = [];

    public TW.ConfigObj GetPaymentConfig() => new() { packs = [.. PacksConfig] };
    public TW.ConfigItem? GetPackInfo(string pkgID) => Array.Find(PacksConfig, pack => pack.pkg_id == pkgID);
}

/// <summary>A gift thrown to another player, with the clips and sounds of its stages.</summary>
public sealed class GiftData
{
    public string GiftId = "", GiftAssetName = "";
    public uint GiftAssetVerion, GiftAssetCrc;
    public string IconName = "", GiftPrefabName = "";
    public string FirstAnimationName = "", SecondAnimationName = "", ThirdAnimationName = "", IconAnimationName = "", IconEndAnimationName = "";
    public string FirstAudioName = "", SecondAudioName = "", ThirdAudioName = "", IconAudioName = "", AftericonAudioName = "";
    public bool StayInGift;
    /// <summary>How long the gift stays, in seconds.</summary>
    public float StayForDelay;
    public bool increaseShortingOrder = true;
}

public sealed class GiftConfiguration
{
    public uint Version = 1;
    public GiftData[] Gifts = [];
    public Dictionary<string, GiftData> GiftList => field ??= Gifts.Index(gift => gift.GiftId);
}

/// <summary>How a kind of booster is shown.</summary>
public sealed class BoosterAssetInfo
{
    /// <summary>The booster's name and description, both as tokens, its type and its picture.</summary>
    public string Name = "", Type = "", Description = "", Image = "";
}

public sealed class BoosterAssetConfig
{
    public BoosterAssetInfo[] Boosters = [];
    public TokenLocalization[] BoosterNameLocData = [], BoosterDescLocData = [];

    /// <summary>Registers the names and descriptions that come with the configuration, in place of the game's own.</summary>
    public void Initialize()
    {
        foreach (var text in BoosterNameLocData.Concat(BoosterDescLocData))
            foreach (var translation in text.LocData.Where(translation => translation.Value.Length > 0))
                LanguageManager.AddDynamicText(translation.Language, text.Token, translation.Value);
    }
}

/// <summary>One text in several languages.</summary>
public sealed class TokenLocalization
{
    public string Token = "";
    public Translation[] LocData = [];

    public sealed class Translation
    {
        public Languages Language;
        public string Value = "";
    }
}

public sealed class MinMaxRange
{
    public int min, max;
}

public sealed class LeagueNameInGoldData
{
    public int league;
    public MinMaxRange range = new();
}

public sealed class InGameNameInGoldData
{
    public long betAmount;
    public MinMaxRange range = new();
}

public sealed class LeaderboardNameInGoldData
{
    public string leaderboardType = "";
    public MinMaxRange range = new();
}

/// <summary>How many computer players have their names in gold.</summary>
public sealed class FakeNameInGoldConfiguration
{
    public List<LeagueNameInGoldData> leagueData = [];
    public List<InGameNameInGoldData> inGameData = [];
    public LeaderboardNameInGoldData lbData = new();
}

public sealed class PowerupConfig
{
    public string PowerupId = "", Name = "", Description = "", CurrencyId = "", Icon = "", toolTipToken = "";
    /// <summary>The numbers that the die can show with the power-up.</summary>
    public List<int> DiceValues = [];
    /// <summary>The place in the tray, from 1.</summary>
    public int Order, LevelUnlock;
}

public sealed class PowerupsConfiguration
{
    public List<PowerupConfig> PowerupList = [];
    public Dictionary<string, PowerupConfig> Powerups => field ??= PowerupList.Index(powerup => powerup.PowerupId);
}

public sealed class ViralBonus
{
    public long chips;
}

/// <summary>A message from a friend that brings something.</summary>
public sealed class ViralData
{
    public int viralId;
    public string Name = "", Type = "", Title = "", Message = "", CTA = "", Image = "";
    /// <summary>The most friends to whom the message can be sent at a time.</summary>
    public int maxSends;
    public int ReciverMaxClaimCount;
    public ViralBonus ReciverBonus = new();
}

public sealed class ViralConfiguration
{
    public List<ViralData> ViralConfigurations = [];
    public ViralData GetViralConfiguration(int viralId) => ViralConfigurations.First(viral => viral.viralId == viralId);
}

public sealed class LuckyChestData
{
    public string ChestId = "", Name = "";
    public int Keys;
    public long MinCoins, MaxCoins, MinCash, MaxCash;
    public string OpenAssetName = "", ClosedAssetName = "";
}

public sealed class LuckyChestConfig
{
    public List<LuckyChestData> LuckyChestData = [];
    public LuckyChestData? GetLuckyChestData(string name) => LuckyChestData.Find(chest => chest.Name == name);
}

public sealed class AvatarData
{
    public string avatarId = "", Icon = "";
    public bool fromAd;
}

public sealed class AvatarConfiguration
{
    public List<AvatarData> AvatarData = [];
}
