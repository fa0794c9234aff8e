namespace Duzu;

/// <summary>What players do at a table: "PT" in an <see cref="InGameAction"/> and a <see cref="FriendRequestPacket"/>.</summary>
public enum PlayerAction
{
    PawnMove = 0,
    DiceRoll = 1,
    SendGift = 12,
    ViewProfile = 16,
    InviteSend = 17,
    PurchaseDone = 18,
    BlockUser = 20,
    FriendAdd = 22,
    FriendRemove = 23,
    FriendAccept = 24,
    FriendDeny = 25,
    GameStart = 33,
    DebugDice = 35,
    AutoPlayOff = 38,
    Reinitialize = 39,
    RematchRequest = 40,
    RematchAccept = 41,
    RematchDecline = 42,
    MuteState = 45,
    ReplaceWithBot = 46,
    Reroll = 47,
    GamePrefUpdate = 48,
    FriendNudgeDeny = 49,
    Like = 50,
    FeatureActivate = 51,
    PowerupSelect = 52,
    AssetSelect = 53,
    InGameFeature = 54,
}
