/*
 * Plays through the rewards for watched clips: paying, asking again, reaching the limit and
 * waiting for the pause to pass. Time isn't waited for; the stored AdsState is moved into the past
 * instead. The other tests try a claim that the player wrote without the right token, and hold the
 * signing and encryption helpers to fixed results.
 */
using Duzu.Backend.Ads;

namespace Duzu.Backend.Tests;

public sealed class AdsTests : RunningBackend
{
    [Theory]
    [InlineData("cash_on_ads", 5, 86_400)]
    [InlineData("lobby_free_1000_coins", 3, 28_800)]
    public async Task A_clip_pays_once_and_only_so_many_before_a_pause(string placement, int limit, int pause)
    {
        var (pid, token) = await Guest();
        // Cash and coins are added up, so one test serves placements that pay in either.
        long Owned() => host_.Players.Find(pid)! is var player ? player.Cash + player.Coins : 0;
        var before = Owned();
        var each = 0L;
        for (var i = 1; i <= limit; i++)
        {
            Assert.Equal(0, (await Watch(pid, token, placement, $"{i}")).Code);
            // Measured before the repeats below. If one of those paid, too, the sum after the loop
            // wouldn't come to limit times each.
            each = (Owned() - before) / i;
            // Asked again, as after a lost answer, and as a question of its own.
            Assert.Equal(0, (await Watch(pid, token, placement, $"{i}")).Code);
            Assert.NotEqual(0, (await Watch(pid, token, placement, $"{i}", "another")).Code);
        }
        Assert.NotEqual(0, (await Watch(pid, token, placement, "more")).Code);
        Assert.Equal((true, before + limit * each), (each > 0, Owned()));

        void Pause() => Change(() =>
        {
            var state = Service<PlayerStates>().Read<AdsState>(pid);
            // Whole days only: 86,400 seconds move the day back by one, 28,800 by none, where the
            // time in full alone has to do it.
            state.day -= pause / 86_400;
            foreach (var place in state.full.Keys) state.full[place] -= pause;
            Service<PlayerStates>().Save(state);
        });
        Pause();
        Assert.Equal(0, (await Watch(pid, token, placement, "later")).Code);
        // The others were closed early.
        Pause();
        // The clip "later" was watched before this second pause, so it must not count against the
        // new limit.
        for (var i = 1; i <= limit; i++) Assert.Equal(0, (await Watch(pid, token, placement, $"last {i}")).Code);
        // With a limit of 5 that's 5 + 1 + 5 = 11 payments, with 3 it's 7.
        Assert.Equal(before + (limit + 1 + limit) * each, Owned());
    }

    [Fact]
    public async Task Nobody_claims_a_clip_with_what_they_wrote_themselves()
    {
        var (pid, token) = await Guest();
        // Made for a token that differs by one character, so it must neither open with the real
        // one nor be paid when sent.
        var clip = WatchedClip.Of(pid, token + "0", "1", 1, new Dictionary<string, string> { ["placementId"] = "cash_on_ads", ["guid"] = "a" });
        Assert.Null(clip.Open(pid, token));
        Assert.NotEqual(0, (await Post("/payment/ClientOfferWallReward",
            [("pid", pid), ("access_token", token), .. Records.ToNode(clip).Entries.Select(field => (field.Key, field.Value.Text))])).Code);
    }

    /// <summary>Uses the keys of a documented example.</summary>
    [Fact]
    public void A_claim_is_signed_and_encrypted_as_servers_expect()
    {
        const string Session = "5b0c7d1e-2f34-4a56-8b78-9cdef0123456";
        Assert.Equal("m94CAr1ravSUSEe4XQZEtdNIz+cMV4UY6gZ7l79DBss=", RewardSignatureUtil.HmacSha256($"70415523|{Session}|1798120800", "example-key-17chr"));
        var key = "example-aes-key-0123456789abcdef"u8.ToArray();
        const string Sent = "AAECAwQFBgcICQoLDA0ODxFisQ+MUsUkrNeoXQkOuyRMWv3tUkA58DFiF3LAv4+bP7zgZylGAirMwC0439/Gl5B43YZ6GSzmphjcrVQ54+81E/vwmvflmaaOdPTMLBzBB9pPXzqiTwJGkmh6"
            + "oa7iCrg0xaYdxmhn/NkqnRDUro7bReU1IIW6kL6SPwYadTsAmtLzk6rWn3bd/lI9C3vw8RHRWb+iQQUX9kd+YKH8lWQ=";
        Assert.Equal("950", JSONNode.Parse(AesEncryptionHelper.Decrypt(Sent, key))["Recovery"].Text);
        // This letter takes two bytes in UTF-8, so mixing up characters and bytes would show.
        Assert.Equal("ä", AesEncryptionHelper.Decrypt(AesEncryptionHelper.Encrypt("ä", key), key));
    }
}
