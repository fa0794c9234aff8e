namespace Duzu;

/// <summary>The player's letters, as the server last told them.</summary>
public sealed class InboxController : AbstractController<InboxController>
{
    /// <summary>The server sends letters.</summary>
    public bool HasLetters { get; set; }

    public List<InboxLetter> Letters { get; private set; } = [];

    /// <summary>What waits for the player in all sections.</summary>
    public int NotifCount => InboxSections.All.Sum(section => section.Badge());

    public void Take(InboxLetters? answer) => Letters = answer?.letters ?? Letters;

    /// <summary>The letters may have grown since the login.</summary>
    public async Task Fetch()
    {
        if (HasLetters) Take((await Server.Call<InboxLetters>("/inbox/list")).Payload);
    }

    /// <summary>What is in a letter goes into the purse; in all of them when there is no id.</summary>
    public async Task TakeGifts(Button button, int id = 0)
    {
        if (await Claim.Take<InboxLetters>(button, "/inbox/take", new TakeLetter { id = id }, closes: false) is { } answer) Take(answer);
        // Perhaps it was taken on another device.
        else await Fetch();
    }

    /// <summary>What has been seen is no longer new.</summary>
    public async Task MarkRead()
    {
        if (Letters.Exists(letter => letter.isNew)) Take((await Server.Call<InboxLetters>("/inbox/read")).Payload);
    }
}

public sealed class LettersFeature : Feature
{
    public override IEnumerable<object> Rows => [new Told<List<InboxLetter>>("letters", letters => InboxController.Instance.Take(new() { letters = letters }))];
    public override void OnLogin(UserGetResponse answer) => InboxController.Instance.HasLetters = answer.user.Node.Has("letters");
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry Inbox = new()
    {
        Name = "inbox", Place = LobbyPlace.Top, KeptPlace = 1, Picture = "Art/mail", Token = "INBOX_TITLE",
        Badge = () => InboxController.Instance.NotifCount, Open = () => ActionShowPopup.Create(POPUPS.INBOX_POPUP).RunAction(),
    };
}

public static partial class InboxSections
{
    public static readonly InboxSection Gifts = new()
    {
        Name = "gifts", Tab = InboxTabType.Announcements, Token = "INBOX_GIFTS", Order = -2, Card = "Widgets/LetterCard",
        Items = () => Items(hasGift: true), Badge = () => InboxController.Instance.Letters.Count(letter => letter.gift.Exists),
    };

    public static readonly InboxSection News = new()
    {
        Name = "news", Tab = InboxTabType.Announcements, Token = "INBOX_NEWS", Order = -1, Card = "Widgets/LetterCard",
        Items = () => Items(hasGift: false), Badge = () => InboxController.Instance.Letters.Count(letter => letter.isNew && !letter.gift.Exists),
        Seen = () => Log.Watch(InboxController.Instance.MarkRead()),
    };

    private static IEnumerable<InboxListItem> Items(bool hasGift) => from letter in InboxController.Instance.Letters where letter.gift.Exists == hasGift select new InboxListItem($"{letter.id}", letter);
}
