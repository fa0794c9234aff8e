/*
 * Checks what becomes of a chat line between the one who says it and those who hear it. The first
 * tests call ChatText directly; the others send packets in a GameWorld and count or read what the
 * other clients have heard. These counts go on through a whole test, even over a change of table,
 * so later numbers include the earlier lines.
 */
namespace Duzu.Backend.Tests;

public sealed class ChatTests
{
    /// <summary>
    /// Spaces at the ends, angle brackets, control characters and marks that turn the direction of
    /// text are dropped, and a backslash becomes a space. Joiners inside words and emoji stay,
    /// because the writing needs them. Of six accents piled on one letter three are left.
    /// </summary>
    [Theory]
    [InlineData("  Well played!  ", "Well played!")]
    [InlineData("<b>a\\b</b>\r\n\t\0c", "ba b/bc")]
    [InlineData("\u202Eabc\u2066 \u200Bd\u2028", "abc d")]
    [InlineData("नमस्ते, می‌روم 👨‍👩‍👧 é", "नमस्ते, می‌روم 👨‍👩‍👧 é")]
    [InlineData("a\u0301\u0301\u0301\u0301\u0301\u0301b", "a\u0301\u0301\u0301b")]
    public void A_line_is_plain_text(string typed, string shown) => Assert.Equal(shown, ChatText.Clean(typed));

    /// <summary>
    /// Cleaning can itself make a code: " t&lt;t:1" turns into "tt:1" once the space and the
    /// bracket are gone. The check is therefore made on the cleaned line.
    /// </summary>
    [Theory]
    [InlineData("em:5"), InlineData(" t<t:1"), InlineData("hello")]
    public void What_is_typed_is_never_an_emoji(string typed)
    {
        var line = ChatText.Clean(ChatText.Typed(typed));
        Assert.False(line.StartsWith(ChatText.Emoji, StringComparison.Ordinal) || line.StartsWith(ChatText.Preset, StringComparison.Ordinal));
        // Apart from a zero-width joiner in front, the typed text must come out as it would have
        // without the protection.
        Assert.Equal(ChatText.Clean(typed), line.TrimStart('\u200D'));
    }

    [Fact]
    public void Who_is_muted_isnt_heard_at_the_next_table_either_and_who_is_banned_has_only_what_is_ready_made()
    {
        using var world = new GameWorld();
        var (one, other, third) = (world.NewPlayer(), world.NewPlayer(), world.NewPlayer());
        // Seats the same three at one table, also after they have left the last one.
        void Meet() { foreach (var client in new[] { one, other, third }) client.Join(RuleType.CLASSIC, GameType.TYPE_4p, 100); }
        void Say(string text) => one.Say(new SocialMessagePacket { MP = new() { SMS = [text] } });
        static int Heard(ScriptedClient client) => client.Heard.OfType<SocialInPacket>().Count();

        Meet();
        // An unknown and an empty pid are muted as well, which must not disturb the real mute.
        foreach (var pid in new[] { one.Pid, "nobody", "" }) other.Say(new BlockUserActionPacket(pid, true));
        Say("hello");
        foreach (var client in new[] { one, other, third }) client.Leave();
        Meet();
        Say("hello again");
        // The third player has heard both lines, one at each table; the mute has outlasted the
        // change.
        Assert.Equal((0, 2), (Heard(other), Heard(third)));
        other.Say(new BlockUserActionPacket(one.Pid, false));
        Say("well?");
        Assert.Equal((1, 3), (Heard(other), Heard(third)));

        world.SetContent("chatBans", "{\"players\": {\"" + one.Pid + "\": \"2199-01-01\"}}");
        // This line reaches nobody, the ready-made one after it does, which raises the third
        // player's count from 3 to just 4.
        Say("you can't read this");
        Say("tt:1");
        Assert.Equal(4, Heard(third));
        // The ban has begun since the login: nobody else tells the player.
        Assert.Single(one.Heard.OfType<CommonPopupPacket>());
    }

    [Fact]
    public void Whatever_a_client_sends_others_hear_only_what_may_be_said()
    {
        using var world = new GameWorld();
        var (one, other) = (world.NewPlayer(), world.NewPlayer());
        foreach (var client in new[] { one, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        void Say(string text) => one.Say(new SocialMessagePacket { MP = new() { SMS = [text] } });
        // Cuts off what stands before the first colon, the sender's part, so "x:em:1" is read as
        // "em:1".
        string[] Heard() => [.. other.Heard.OfType<SocialInPacket>().SelectMany(packet => packet.messages).Select(line => line[(line.IndexOf(':') + 1)..])];

        // Three of these nine may be heard. The others are too long with 81 characters, blank, or
        // name an emoji or preset that isn't accepted.
        foreach (var text in new[] { "<i>hi\n", new('a', 81), "   ", "em:1", "em:25", "em:none", "tt:12", "tt:13", "tt:x" }) Say(text);
        Assert.Equal(["ihi", "em:1", "tt:12"], Heard());

        // A flood ends at five lines, and costs nobody the later ones.
        for (var i = 0; i < 50; i++) Say($"{i}");
        // Three lines were heard already, so two more fill the five; the refused ones above
        // haven't counted.
        Assert.Equal(["0", "1"], Heard()[3..]);
        // The client has counted ten seconds; this line was faster on its way than the first one.
        var later = world.Time.MillisecondsNow + 9_500;
        // Half a second less than the client's ten must do, or a line sent at the right moment
        // would be lost.
        world.PassUntil(() => world.Time.MillisecondsNow >= later);
        Say("again");
        Assert.Equal("again", Heard()[^1]);
    }

    /// <summary>
    /// A typed line repeated right after a reconnect is taken for the same one, sent again because
    /// its fate was unknown.
    /// </summary>
    [Fact]
    public void Who_was_cut_off_and_says_it_again_has_said_it_once()
    {
        using var world = new GameWorld();
        var (one, other) = (world.NewPlayer(), world.NewPlayer());
        foreach (var client in new[] { one, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        static void Say(ScriptedClient client, string text = "hello") => client.Say(new SocialMessagePacket { MP = new() { SMS = [text] } });
        static int Heard(ScriptedClient client) => client.Heard.OfType<SocialInPacket>().Count();

        Say(one);
        world.Cut(one);
        var back = world.Connect(one.Pid);
        back.ComeBack(one.Game!);
        Say(back);
        // Both have heard the line once. Said again on the same connection, it is a new one and
        // brings both to two.
        Assert.Equal((1, 1), (Heard(back), Heard(other)));
        Say(back);
        Assert.Equal((2, 2), (Heard(back), Heard(other)));

        // Nothing that is ready-made waits to be sent again: who says it twice means it.
        foreach (var text in new[] { "em:1", "tt:1" })
        {
            // Lets ten seconds pass so that the limit on floods doesn't swallow one of the lines
            // to be counted.
            world.Time.Pass(10_000);
            var before = Heard(other);
            Say(back, text);
            world.Cut(back);
            back = world.Connect(one.Pid);
            back.ComeBack(one.Game!);
            Say(back, text);
            Assert.Equal(before + 2, Heard(other));
        }
    }

    [Fact]
    public void Who_comes_in_later_hears_what_was_said_before_the_game()
    {
        using var world = new GameWorld();
        var (first, later) = (world.NewPlayer(), world.NewPlayer());
        first.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        first.Say(new SocialMessagePacket { MP = new() { SMS = ["anybody there?"] } });
        later.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        // The newcomer gets the earlier line exactly once on joining.
        Assert.EndsWith(":anybody there?", Assert.Single(later.Heard.OfType<SocialInPacket>().SelectMany(packet => packet.messages)));
        // The one who said it doesn't hear it a second time when somebody comes in.
        Assert.Single(first.Heard.OfType<SocialInPacket>());
    }
}
