namespace Duzu;

/// <summary>The player's letters, as the server last told them.</summary>
public sealed class LettersInboxHandler : AbstractController<LettersInboxHandler>
{
    private const float SeenAfter = 2;

    private News Told { get; } = new();

    /// <summary>Whether the server sends letters.</summary>
    public bool HasLetters { get; set; }

    public List<InboxLetter> Letters { get; private set; } = [];
    /// <summary>The ids of letters whose gifts are on their way.</summary>
    private readonly HashSet<int> taken_ = [];

    public void Take(InboxLetters? answer)
    {
        if (answer?.letters is not { } letters) return;
        // Each letter stays until its gift has come, whatever other answers say meanwhile.
        foreach (var (place, letter) in Letters.Index())
            if (taken_.Contains(letter.id) && !letters.Exists(told => told.id == letter.id)) letters.Insert(Math.Min(place, letters.Count), letter);
        Letters = letters;
        if (letters.Exists(IsWaiting)) InboxController.Instance.SetPreferredTabOnNextOpen(InboxTabType.Announcements);
        Told.Tell();
    }

    private static bool IsWaiting(InboxLetter letter) => letter.isNew || letter.gift.Exists;

    /// <summary>Asks the server for the letters: there may be more by now than at the login.</summary>
    public async Task Fetch()
    {
        if (HasLetters) await Ask("/inbox/list");
    }

    private async Task Ask(string path)
    {
        var known = Letters;
        var answer = await Server.Insist<InboxLetters>(path);
        if (Letters == known) Take(answer.Payload);
        // The answer may still have a gift that was taken meanwhile.
        else await Fetch();
    }

    /// <summary>Collects the gift of the letter with this id, or without an id the gifts of all letters.</summary>
    public async Task TakeGifts(Button button, int id = 0)
    {
        var (known, taken) = (Letters, Letters.Where(letter => letter.gift.Exists && (id == 0 || letter.id == id)).Select(letter => letter.id)
            .Where(taken_.Add).ToArray());
        if (taken.Length == 0) return;
        InboxLetters? answer;
        try { answer = await Claim.Take<InboxLetters>(button, "/inbox/take", new TakeLetter { id = id }, closes: false); }
        finally { taken_.ExceptWith(taken); }
        // Perhaps the gift was taken on another device, or other answers have told more meanwhile.
        var isUncertain = answer == null || Letters != known;
        Take(answer);
        if (isUncertain) Log.Watch(Fetch());
    }

    /// <summary>Marks letters as read that have been in view for a moment.</summary>
    private void OnSeen()
    {
        Cancel(nameof(MarkRead));
        if (Letters.Exists(letter => letter.isNew)) Schedule(MarkRead, SeenAfter);
    }

    private void MarkRead() => Log.Watch(Ask("/inbox/read"));

    /// <summary>The part of the inbox with the letters that bring a gift, or with those that don't.</summary>
    internal sealed class Part(bool hasGift) : IInboxFeature
    {
        private static LettersInboxHandler All => Instance;
        private IEnumerable<InboxLetter> Own => All.Letters.Where(letter => letter.gift.Exists == hasGift);

        public string Heading => hasGift ? "INBOX_GIFTS" : "INBOX_NEWS";
        public List<InboxListItem> GetInboxData() => [.. from letter in Own select new InboxListItem(InboxDataType.Letter, $"{letter.id}", letter)];
        public int GetNotifCount() => Own.Count(IsWaiting);
        public void RegisterUpdateCallback(Action onFeatureDataUpdate) => All.Told.Add(onFeatureDataUpdate);

        public void OnTabView()
        {
            if (!hasGift) All.OnSeen();
        }
    }
}

public sealed class LettersFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new Told<List<InboxLetter>>("letters", letters => LettersInboxHandler.Instance.Take(new() { letters = letters })),
        new InboxFeatureEntry(InboxTabType.Announcements, () => new LettersInboxHandler.Part(hasGift: true), -2),
        new InboxFeatureEntry(InboxTabType.Announcements, () => new LettersInboxHandler.Part(hasGift: false), -1),
        new InboxCardPrefabEntry(InboxDataType.Letter, "Widgets/LetterCard"),
    ];

    public override void OnLogin(UserGetResponse answer) => LettersInboxHandler.Instance.HasLetters = answer.user.Node.Has("letters");
}
