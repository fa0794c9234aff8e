/*
 * Sends fifty purchases to a back end that is killed while it may be working on each of them.
 * Every round posts an order, kills the process after a random moment, starts a new one on the
 * same data and sends the same order again. The purse must then have grown by exactly one pack.
 * Post makes one attempt, and Ask repeats it until a back end answers.
 */
using System.Diagnostics;

namespace Duzu.EndToEnd;

/// <summary>Orders reach a back end that is killed again and again.</summary>
public sealed class OrderTests : RealGame
{
    private readonly HttpClient http_ = new();
    private OwnBackend backend_;

    /// <summary>
    /// The base class starts none, because this test must hold the process itself to kill and
    /// replace it.
    /// </summary>
    public OrderTests() : base(startsBackend: false) => backend_ = StartBackend();

    public override void Dispose()
    {
        backend_.Dispose();
        http_.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The same folder and address each time, so a new process finds what the last one had stored.
    /// </summary>
    private OwnBackend StartBackend() => new(BackendData, server_);

    private async Task<JSONNode> Post(string path, params (string Key, string Value)[] form)
    {
        var answer = await http_.PostAsync(server_ + path, new FormUrlEncodedContent(form.Select(field => KeyValuePair.Create(field.Key, field.Value))));
        var envelope = JSONNode.Parse(await answer.Content.ReadAsStringAsync());
        // A refusal fails the test with the whole answer as its message. Ask doesn't catch that,
        // so only broken connections are tried again.
        Assert.True(envelope["returnCode"].Int == 0, $"{envelope}");
        return envelope;
    }

    /// <summary>Asks until there is an answer, as players' devices do.</summary>
    private async Task<JSONNode> Ask(string path, params (string Key, string Value)[] form)
    {
        // The clock runs over all attempts. Once the patience is used up the filter no longer
        // matches, and the last exception ends the test.
        for (var clock = Stopwatch.StartNew(); ; await Task.Delay(20))
            try { return await Post(path, form); }
            catch (Exception exception) when (exception is HttpRequestException or IOException && clock.Elapsed.TotalSeconds < WindowDriver.Patience) { }
    }

    [Fact]
    public async Task Fifty_orders_come_once_each_though_the_back_end_is_killed_during_every_one()
    {
        // The payload is JSON written as text inside the envelope, so it has to be parsed a second
        // time.
        var user = JSONNode.Parse((await Ask("/user/new_v2"))["payload"].Text)["user"];
        // The fixed seed gives the same row of delays in each run.
        var (pid, random) = (user["pid"].Text, new Random(7));
        for (var i = 1; i <= 50; i++)
        {
            (string, string)[] order = [("access_token", user["access_token"].Text),
                ("dataString", Records.Write(new PurchaseData { orderId = $"order-{i}", productId = "coins_pack_1", developerPayload = pid }))];
            // Not awaited here, so that the kill can fall into the middle of it. WhenAny below
            // waits for its end without throwing what went wrong.
            var lost = Post($"/purchase/{pid}/finish", order);
            await Task.Delay(random.Next(120));
            backend_.Dispose();
            // Some had their answer by then.
            await Task.WhenAny(lost);
            // The same order id goes out again to this one. The purse must hold 8000 after the
            // first order, 10000 after the second and 106000 after the last; an order lost or
            // counted twice would be off by a pack.
            backend_ = StartBackend();
            // The first one is half as much again.
            Assert.Equal(6000 + 2000 * i, (await Ask($"/purchase/{pid}/finish", order))["purse"]["coins"].Int);
        }
    }
}
