using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Inbox;

/// <summary>How many features may call for a player in the lobby at the same time, and which goes first.</summary>
public sealed class LobbyMarksFeature(ContentFiles content) : Feature
{
    private readonly Content<JSONNode> marks_ = content.Open<JSONNode>("lobbyMarks");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => answer["lobbyNotif"] = marks_.Always;
}
