namespace Duzu;

/// <summary>
/// The answer to a login: the player, and the rooms they may go back to.
/// The web client fills the public fields by name before it calls <see cref="Deserialize"/>.
/// </summary>
public sealed class UserGetResponse
{
    public UserGetResponseData user = new();
    public bool chat_blocked;
    /// <summary>Epoch milliseconds.</summary>
    public long chat_blocked_till;
    /// <summary>Where the login came from.</summary>
    public string country = "";
    public bool isDeleted, forceVcrLaunch;
    [NonSerialized] public UserGetRoomInfo? RoomInfo;
    [NonSerialized] public UserGetRoomInfo? OldRoomInfo;
    /// <summary>Made on this device, from what it remembers.</summary>
    [NonSerialized] public bool OfflineUser;

    private static readonly KeyReaders<UserGetResponse> keys_ = new()
    {
        { "user", (answer, node) =>
            {
                answer.user.Deserialize(node);
                LogKey("user");
            }
        },
        { "roomInfo", (answer, node) => (answer.RoomInfo = new()).Deserialize(node) },
        { "oldRoomInfo", (answer, node) => (answer.OldRoomInfo = new()).Deserialize(node) },
    };

    public void Deserialize(JSONNode node)
    {
        // Of a deleted account nothing else counts.
        if (node.Has("isDeleted")) return;
        keys_.Read(this, node);
    }

    /// <summary>Shows in a player's log how far the reading came.</summary>
    internal static void LogKey(string key) => TWLogger.Log("userGetResponse deserialise key : " + key);
}

/// <summary>A game room named by the server: one the player was invited to, or one whose game they left.</summary>
public class UserGetRoomInfo
{
    private const int PrivateOfOldServers = 999;

    public long BetAmount;
    public string LiveServerAddress = "", SslLiveServerAddress = "", RoomId = "";
    public RuleType RType;
    public GameType GType;

    public virtual void Deserialize(JSONNode node)
    {
        BetAmount = node["betAmount"].Long;
        LiveServerAddress = node["inviteLiveServerAddress"].Text;
        SslLiveServerAddress = node["sslServerAddress"].Text;
        RoomId = node["roomId"].Text;
        RType = (RuleType)node["ruleType"].Int;
        GType = node["gameType"].Int switch
        {
            PrivateOfOldServers => GameType.TYPE_PRIVATE,
            > (int)GameType.MAX => GameType.NONE,
            var type => (GameType)type,
        };
    }
}
