namespace Duzu;

/// <summary>The friend through whom a player came.</summary>
public sealed class RefFriendData
{
    public string refDataName = "", refDataPid = "", refDataSnuid = "", totalFriends = "";
}
