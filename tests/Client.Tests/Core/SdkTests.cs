using TW;

namespace Duzu.Tests;

public sealed class SdkTests : ClientWorld
{
    [Fact]
    public void Work_of_other_threads_runs_in_order_and_a_bounded_part_each_frame()
    {
        TWSDK.Init();
        stage.Step(0);
        var done = new List<int>();
        var worker = new Thread(() =>
        {
            for (var i = 0; i < 300; i++)
            {
                var number = i;
                TWSDK.Instance.EnqueueOnMainThread(number == 5 ? () => throw new InvalidOperationException() : () => done.Add(number));
            }
        });
        worker.Start();
        worker.Join();
        var counts = new List<int>();
        for (var frame = 0; frame < 4; frame++)
        {
            stage.Step(0);
            counts.Add(done.Count);
        }
        Assert.Equal([100, 201, 299, 299], counts);
        Assert.Equal(done.Order(), done);
        Assert.Equal(2, counted.Count(c => c.Contains("Overflow")));
    }

    [Fact]
    public void Addresses_are_escaped_and_missing_settings_named()
    {
        TWSDK.Init();
        Assert.Equal("a%20%2B%20b", TWSDK.cleanUrlString("a + b"));
        Assert.Equal("Key NONE not found", Assert.Throws<TWException>(() => ConfigFile.getInstance().Value("TWSDK", "NONE")).Message);
        Assert.Equal("KeyNONE not found", Assert.Throws<TWException>(() => ConfigFile.getInstance().Value("NONE", "x")).Message);
    }

    [Fact]
    public void A_listener_that_fails_keeps_nobody_from_hearing()
    {
        var heard = 0;
        void Hear(object? data) => heard++;
        TWObservable.Instance.RegisterListener(_ => throw new InvalidOperationException(), TWObservableType.DeepLink);
        TWObservable.Instance.RegisterListener(Hear, TWObservableType.DeepLink);
        TWObservable.Instance.RegisterListener(Hear, TWObservableType.DeepLink);
        TWObservable.Instance.ExecuteListener("x", TWObservableType.DeepLink);
        TWObservable.Instance.UnregisterListener(Hear, TWObservableType.DeepLink);
        TWObservable.Instance.ExecuteListener("x", TWObservableType.DeepLink);
        Assert.Equal(1, heard);
    }

    [Fact]
    public void A_listener_may_leave_while_it_is_told()
    {
        var heard = new List<string>();
        void Once(object? data)
        {
            heard.Add("once");
            TWObservable.Instance.UnregisterListener(Once, TWObservableType.WormHole);
            TWObservable.Instance.RegisterListener(New, TWObservableType.WormHole);
        }
        void Next(object? data) => heard.Add("next");
        void New(object? data) => heard.Add("new");
        TWObservable.Instance.RegisterListener(Once, TWObservableType.WormHole);
        TWObservable.Instance.RegisterListener(Next, TWObservableType.WormHole);
        TWObservable.Instance.ExecuteListener(null, TWObservableType.WormHole);
        Assert.Equal(["once", "next", "new"], heard);
    }
}
