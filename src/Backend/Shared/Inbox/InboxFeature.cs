using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Inbox;

/// <summary>Brings players their letters: a welcome, news, what the seasons bring, and amends for what went wrong.</summary>
public sealed class InboxFeature(Letters letters, ContentFiles content) : Feature
{
    /// <param name="AfterDays">The age in days from which an account gets the letter.</param>
    /// <param name="JoinedFrom">The first day on which the account was made, where that matters; <paramref name="JoinedUntil"/> is the last one.</param>
    private sealed record Mail(string Name, string Picture, string Title, string Text, Reward? Gift = null, int AfterDays = 0,
        DateTimeOffset? From = null, DateTimeOffset? Until = null, DateTimeOffset? JoinedFrom = null, DateTimeOffset? JoinedUntil = null)
        : IJsonOnDeserialized
    {
        private static readonly Lazy<HashSet<string>> texts_ = new(() => [.. TokenTable.Read().Tokens]);

        public void OnDeserialized()
        {
            foreach (var text in new[] { Title, Text })
                if (!texts_.Value.Contains(text)) throw new JsonException($"The letter \"{Name}\": there is no text {text}");
            if (From >= Until || JoinedFrom >= JoinedUntil) throw new JsonException($"The letter \"{Name}\" ends before it begins");
            if (!Resources.Exists("Art/" + Picture, ".svg")) throw new JsonException($"The letter \"{Name}\": there is no picture {Picture}");
        }

        public Letter ToLetter() => new(Picture, Title, Text) { Gift = Gift };

        public bool IsFor(Player player, DateTimeOffset now)
        {
            var joined = DateTimeOffset.FromUnixTimeMilliseconds(player.CreatedAt);
            return !(now < From) && !(now >= Until) && !(joined < JoinedFrom) && !(joined >= JoinedUntil) && now >= joined.AddDays(AfterDays);
        }
    }

    private sealed record Post(Mail[] Letters, Reward Amends) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Letters.CountBy(letter => letter.Name).FirstOrDefault(name => name.Value > 1).Key is { } twice)
                throw new JsonException($"There are several letters \"{twice}\", and players get one of each name");
        }
    }

    private readonly Content<Post> post_ = content.Open<Post>("letters");

    public override void Map(Routes routes)
    {
        routes.Read("/inbox/list", call => letters.ListOf(call.Pid));
        routes.Change("/inbox/take",
            call => letters.Take(call, call.Read<TakeLetter>().id) ? letters.ListOf(call.Pid) : throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY"));
        routes.Change("/inbox/read", call =>
        {
            letters.MarkRead(call.Pid);
            return letters.ListOf(call.Pid);
        });
    }

    private void Send(Player player)
    {
        var all = post_.Always.Letters;
        letters.Correct(player.Pid, all.ToDictionary(mail => mail.Name, mail => mail.ToLetter()));
        foreach (var mail in all.Where(mail => mail.IsFor(player, ServerTime.Now))) letters.Send(player.Pid, mail.Name, mail.ToLetter(), isForAll: true);
    }

    public override void OnLogin(ApiCall call, JSONNode user) => Send(call.Player);

    /// <summary>Adds the player's letters to the answer, when all features have had the time to write at this login.</summary>
    public override void OnLoginAnswer(ApiCall call, JSONNode answer) => answer["user"]["letters"] = Records.ToNode(letters.ListOf(call.Pid).letters!);

    public override void OnReceipt(ApiCall call, JSONNode receipt)
    {
        Send(call.Player);
        receipt["letters"] = Records.ToNode(letters.ListOf(call.Pid).letters!);
    }

    /// <summary>Writes to a player whose game broke off, once a day: whoever ends the back end themselves breaks games as often as they like.</summary>
    public override void OnGameBroken(string pid, string room, long bet)
    {
        if (bet > 0)
            letters.Send(pid, $"broken game {ServerTime.Now:yyyy-MM-dd}",
                new("mascot-sorry", "LETTER_SORRY_TITLE", "LETTER_SORRY_TEXT") { Args = { ["NUM"] = $"{bet}" }, Gift = post_.Always.Amends });
    }
}
