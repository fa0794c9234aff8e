namespace Duzu;

/// <summary>A player's record of games, as the server tells it when a profile is opened.</summary>
public sealed class ProfileInfo
{
    public long GamesPlayed, GamesPlayedParcheesi, GamesWon, Xp, TotalEarning, PawnsCaptured;
    public Dictionary<GameType, long> GamesWonByMode = new()
    {
        [GameType.TYPE_1v1] = 0, [GameType.TYPE_2v2] = 0, [GameType.TYPE_4p] = 0, [GameType.TYPE_PRIVATE] = 0,
    };
    public int Index;
    public int Level;
}

/// <summary>The person behind the seat, as the others see it. Features add what they show in their own files.</summary>
public partial class GamePlayer
{
    public int Avatar { get; protected set; }
    public int SnAvt { get; set; }
    public string ProfilePicURL { get; protected set; } = "";
    public string PicUrlID { get; protected set; } = "";
    public string CountryCode { get; protected set; } = "";
    public int Level { get; private set; }
    public int PreviousLevel { get; private set; }
    public int League { get; protected set; }
    public long Coins { get; set; }
    /// <summary>The coins that a level reached in this game brought.</summary>
    public long LevelUpCoins { get; private set; }
    /// <summary>The coins, from levels and prizes, that the result is still to tell: until then the purse at the table is without them.</summary>
    public long UntoldCoins { get; private set; }
    public long Cash
    {
        get;
        set => (field, paidAhead_) = (value, 0);
    }
    public bool nameInGold { get; protected set; }
    public bool nameInDiamond { get; protected set; }
    public ProfileMeta profileMeta { get; protected set; } = noProfile_;
    public ProfileInfo? ProfileInfo { get; private set; }
    public Dictionary<string, string> QuestAssetUsed { get; protected set; } = noAssets_;
    public Dictionary<string, int> QuestAssetUsedLevel { get; protected set; } = noLevels_;
    public BoosterActiveData? BoosterRoomData { get; protected set; }
    public Dictionary<string, AssetOverrideItem>? AssetOverrides { get; set; }
    /// <summary>The player's stars, where the table's server tells them.</summary>
    private (string Id, JSONNode Data, int Variant) achievement_ = ("", JSONNode.None, 0);
    /// <summary>Whether the player wants to be offered re-rolls.</summary>
    public bool RerollEnabled { get; set; }

    private static readonly ProfileMeta noProfile_ = new();
    private static readonly Dictionary<string, string> noAssets_ = [];
    private static readonly Dictionary<string, int> noLevels_ = [];

    /// <summary>Sets the player's coins and cash. An amount below zero is unknown, and changes nothing.</summary>
    public void UpdateCurrency(long inCash, long inGems)
    {
        if (inCash >= 0) Coins = inCash;
        if (inGems >= 0) Cash = inGems;
    }

    public void OnLevelUp(int level, long coins)
    {
        (PreviousLevel, Level) = (Level, level);
        LevelUpCoins += coins;
        Earn(coins);
    }

    /// <summary>Adds coins of a prize or a new level, which the result is still to tell.</summary>
    internal void Earn(long coins)
    {
        Coins += coins;
        UntoldCoins += coins;
    }

    internal void OnResultTold() => UntoldCoins = 0;

    /// <summary>Fills in the data of somebody who has entered the room and isn't seated yet.</summary>
    public void InitWithRoomJoin(RoomJoinUpdatePacket packet)
    {
        Pid = packet.Pid;
        Snid = packet.Snid;
        Index = -1;
        Name = packet.Name;
        CountryCode = packet.Country;
        Avatar = packet.Avatar;
        SnAvt = packet.SnAvt;
        League = packet.League;
        Level = packet.Level;
        Coins = packet.Coins;
        nameInGold = packet.NameInGold;
        nameInDiamond = packet.NameInDiamond;
        PicUrlID = packet.PicUrlID ?? "";
        profileMeta = packet.profileMeta ?? noProfile_;
        QuestAssetUsed = packet.questAssetUsed;
        QuestAssetUsedLevel = packet.questAssetUsedLevel;
        achievement_ = (RoomJoinUpdatePacket.AchievementId, packet.AchievementData, packet.AchievementVariant ?? 0);
    }

    private void InitPerson(PlayerInfo record)
    {
        Pid = record.pid;
        Snid = record.snid;
        Name = record.name;
        Avatar = record.avatar;
        SnAvt = record.snavt;
        ProfilePicURL = record.fbPhotoUrl ?? "";
        PicUrlID = record.PicUrlID ?? "";
        CountryCode = record.ctr;
        Level = PreviousLevel = record.level;
        League = record.league;
        (Coins, UntoldCoins) = (record.cashInHand, 0);
        Cash = record.gems;
        nameInGold = record.nameInGold;
        nameInDiamond = record.nameInDiamond;
        profileMeta = record.profileMeta;
        QuestAssetUsed = record.questAssetUsed;
        QuestAssetUsedLevel = record.questAssetUsedLevel;
        RerollEnabled = record.gamePrefServerPacket.RRE;
        if (record.achievementId is { Length: > 0 } stars) achievement_ = (stars, record.achievementData, record.achievementVariant ?? 0);
        LastRecievedGift = record.lastRecievedGift ?? "";
        if (record.assetOverrides != null) AssetOverrides = record.assetOverrides;
    }

    /// <summary>Puts on other dice, pawns and the like; what isn't named stays.</summary>
    public void PutOn(EquippedAssetUpdatePacket packet)
    {
        (QuestAssetUsed, QuestAssetUsedLevel) = (new(QuestAssetUsed), new(QuestAssetUsedLevel));
        foreach (var (kind, id) in packet.QuestAssetUsed)
        {
            QuestAssetUsed[kind] = id;
            QuestAssetUsedLevel[kind] = packet.Levels.GetValueOrDefault(kind, 1);
        }
    }

    public void OnProfileGet(ProfileGetPacket packet)
    {
        ProfileInfo = new()
        {
            GamesPlayed = packet.GamesPlayed, GamesPlayedParcheesi = packet.GamesPlayedParcheesi, GamesWon = packet.GamesWon,
            Xp = packet.Xp, TotalEarning = packet.TotalEarning, PawnsCaptured = packet.PawnsCaptured, Index = packet.Index, Level = packet.Level,
        };
        ProfileInfo.GamesWonByMode[GameType.TYPE_1v1] = packet.OneV1Win;
        ProfileInfo.GamesWonByMode[GameType.TYPE_2v2] = packet.TwoV2Win;
        ProfileInfo.GamesWonByMode[GameType.TYPE_4p] = packet.FourPWin;
    }

    /// <summary>Lets the player play with their own things, in games on this device, where nobody else says what they are.</summary>
    internal void UseOwnItems(UserModel user)
    {
        (QuestAssetUsed, QuestAssetUsedLevel) = ([], []);
        foreach (var type in Enum.GetValues<InventoryCardType>())
        {
            if (user.GetCurrentEquippedAsset(type) is not { Length: > 0 } id) continue;
            var kind = InventoryController.GetTypeString(type);
            (QuestAssetUsed[kind], QuestAssetUsedLevel[kind]) = (id, Math.Max(1, InventoryController.Instance.GetAssetLevel(kind, id)));
        }
    }

    /// <summary>The player's profile; null until the table's server has told it.</summary>
    internal PlayerProfileModel? Profile => ProfileInfo is not { } info ? null : new()
    {
        pid = Pid, name = Name, avatar = SnAvt, country = CountryCode, xp = info.Xp, earnings = info.TotalEarning, captures = info.PawnsCaptured,
        played = info.GamesPlayed, won = info.GamesWon, streak = profileMeta.winStreak, bestStreak = profileMeta.maxWinStreak,
        gw1 = ActionShowPlayerProfile.WinsOf(info.GamesWonByMode, GameType.TYPE_1v1),
        gw2 = ActionShowPlayerProfile.WinsOf(info.GamesWonByMode, GameType.TYPE_2v2),
        gw4 = ActionShowPlayerProfile.WinsOf(info.GamesWonByMode, GameType.TYPE_4p), things = QuestAssetUsed, levels = QuestAssetUsedLevel,
        NameVisual = nameInDiamond ? 2 : nameInGold ? 1 : 0, league = League,
        achievementId = achievement_.Id, achievementData = achievement_.Data, achievementVariant = achievement_.Variant,
    };
}
