namespace Duzu;

/// <summary>The table behind a private code.</summary>
public sealed class PrivateTableInfoResponse
{
    public long betAmount;
    /// <summary>The id of the table; empty when there is none behind the code.</summary>
    public string roomId = "";
    public string inviteLiveServerAddress = "", inviteSslServerAddress = "";
    public int ruleType, gameType;
    [NonSerialized] public bool Error;
    public int returnCode;
    /// <summary>The popup that explains why the server refuses the code, in place of the client's own message.</summary>
    public JSONNode popupData = JSONNode.None;
    public string creatorId = "";
    public bool canLowerPrivateBet;

    public void Deserialize(JSONNode node) => Error = roomId.Length == 0;
}
