namespace Duzu;

/// <summary>The keys that friends send each other, and the chest that they open.</summary>
public sealed class ViralController : AbstractController<ViralController>
{
    public LuckyChest Chest { get; private set; } = new();
    public event Action? KeysChanged;

    public bool CanOpen => Chest.needed > 0 && Chest.keys.Length >= Chest.needed && Chest.opensLeft > 0;
    /// <summary>Friends who haven't had one from the player today.</summary>
    public string[] Waiting => [.. FriendController.People.GetAllFriends().Select(friend => friend.Pid).Except(Chest.sentTo)];

    public void Take(LuckyChest chest)
    {
        Chest = chest;
        Log.Tell(KeysChanged);
    }

    public async Task<bool> SendViral(params IEnumerable<string> friends)
    {
        if (Utils.CheckAndShowOfflinePopup()) return false;
        var answer = await Server.Call<LuckyChest>("/viral/create/request", new SendLuckyKeys { toList = [.. friends] });
        if (answer.Success) Take(answer.Payload!);
        return answer.Success;
    }

    private async Task Refresh()
    {
        if (await Server.Call<LuckyChest>("/viral/keys") is { Success: true } answer) Take(answer.Payload!);
    }

    /// <summary>Says whose key it is, and offers to send one back.</summary>
    internal void OnKey(LuckyKeyNews news)
    {
        Log.Watch(Refresh());
        var isAnswered = Chest.sentTo.Contains(news.pid);
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "lucky_key_toaster", Pid = news.pid, PlayerName = news.name, Avatar = news.avatar, Token = "LUCKY_KEY_CAME", AcceptToken = "LUCKY_SEND_BACK", DeclineToken = "LUCKY_LATER",
            Accept = isAnswered ? null : () => Log.Watch(SendViral(news.pid)), Decline = isAnswered ? null : () => { },
        });
    }
}

public static partial class LoginSteps
{
    public static readonly bool LuckyChest = Told<LuckyChest>("luckyChest", chest => ViralController.Instance.Take(chest));
}

public static partial class RouterMessages
{
    public static readonly bool LuckyKeys = Hear<LuckyKeyNews>(news => ViralController.Instance.OnKey(news));
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry LuckyChest = new()
    {
        Name = "lucky_chest", Place = LobbyPlace.Event, Colour = "teal", Picture = "Art/chest-lucky", Token = "CHEST_LUCKY_TEXT_TOKEN",
        IsThere = () => ViralController.Instance.Chest.needed > 0,
        Badge = () => ViralController.Instance.CanOpen ? 1 : 0,
        Open = () => ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction(),
    };
}
