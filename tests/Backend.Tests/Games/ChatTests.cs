namespace Duzu.Backend.Tests.Games;

public sealed class ChatTests
{
    [Theory]
    [InlineData("  Well played!  ", "Well played!")]
    [InlineData("<b>a\\b</b>\r\n\t\0c", "ba b/bc")]
    [InlineData("\u202Eabc\u2066 \u200Bd\u2028", "abc d")]
    [InlineData("नमस्ते, می‌روم 👨‍👩‍👧 é", "नमस्ते, می‌روم 👨‍👩‍👧 é")]
    [InlineData("a\u0301\u0301\u0301\u0301\u0301\u0301b", "a\u0301\u0301\u0301b")]
    public void A_line_is_plain_text(string typed, string shown) => Assert.Equal(shown, ChatText.Clean(typed));

    [Fact]
    public void Whatever_a_client_sends_others_hear_only_what_may_be_said()
    {
        using var world = new GameWorld();
        var (one, other) = (world.NewPlayer(), world.NewPlayer());
        foreach (var client in new[] { one, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        void Say(string text) => one.Say(new SocialMessagePacket { MP = new() { SMS = [text] } });
        string[] Heard() => [.. other.Heard.OfType<SocialInPacket>().SelectMany(packet => packet.messages).Select(line => line[(line.IndexOf(':') + 1)..])];

        foreach (var text in new[] { "<i>hi\n", new('a', 81), "   ", "em:1", "em:25", "em:none", "tt:12", "tt:13", "tt:x" }) Say(text);
        Assert.Equal(["ihi", "em:1", "tt:12"], Heard());

        // A flood ends at five lines, and costs nobody the later ones.
        for (var i = 0; i < 50; i++) Say($"{i}");
        Assert.Equal(["0", "1"], Heard()[3..]);
        var later = world.Time.MillisecondsNow + 10_000;
        world.PassUntil(() => world.Time.MillisecondsNow >= later);
        Say("again");
        Assert.Equal("again", Heard()[^1]);
    }
}
