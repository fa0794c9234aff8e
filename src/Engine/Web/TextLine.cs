using System.Threading.Channels;

namespace Engine;

/// <summary>
/// A link that carries texts both ways. It talks on threads of its own; its events come on the main thread, in order,
/// and none come after <see cref="Dispose"/>.
/// </summary>
/// <param name="post">Where the events are handed over, when not to the stage.</param>
public abstract class TextLine(Action<Action>? post) : IDisposable
{
    protected const int MostBytes = 16 << 20;
    private readonly Action<Action> post_ = post ?? Stage.Current.Post;
    private readonly Channel<(string Text, Task Ready)> outgoing_ = Channel.CreateUnbounded<(string, Task)>();
    private readonly CancellationTokenSource end_ = new();
    private volatile bool open_, silent_;
    private Task told_ = Task.CompletedTask;

    public event Action? Opened;
    public event Action<string>? Received;
    /// <summary>The line couldn't connect, or broke. Nothing comes after it.</summary>
    public event Action<string>? Failed;

    public bool IsOpen => open_;
    protected CancellationToken End => end_.Token;

    /// <summary>What is to be sent, until the line ends.</summary>
    protected async IAsyncEnumerable<string> TakeOutgoing()
    {
        await foreach (var (text, ready) in outgoing_.Reader.ReadAllAsync(End))
        {
            await ready;
            yield return text;
        }
    }

    /// <summary>Waits for half of <see cref="Network.Delay"/>: a slow line takes half of its time each way.</summary>
    private static Task Delay => Network.Delay > TimeSpan.Zero ? Task.Delay(Network.Delay / 2) : Task.CompletedTask;

    public void Connect() => _ = Task.Run(Run);

    /// <summary>Sends a text; it's dropped when the line isn't open.</summary>
    public void Send(string text)
    {
        if (open_) outgoing_.Writer.TryWrite((text, Delay));
    }

    /// <summary>Sends what still waits, and ends the line; a peer that doesn't answer is hung up on after that time.</summary>
    protected void Finish(TimeSpan patience)
    {
        outgoing_.Writer.TryComplete();
        end_.CancelAfter(patience);
    }

    public void Dispose()
    {
        silent_ = true;
        open_ = false;
        end_.Cancel();
    }

    private async Task Run()
    {
        try { await Talk(); }
        catch (Exception exception)
        {
            HangUp();
            Tell(() => Failed?.Invoke(exception.InnerException is { } inner ? $"{exception.Message} {inner.Message}" : exception.Message));
        }
    }

    /// <summary>Connects, calls <see cref="Open"/>, and carries texts until the line ends.</summary>
    protected abstract Task Talk();

    protected void Open()
    {
        open_ = true;
        Tell(() => Opened?.Invoke());
    }

    protected void HangUp()
    {
        open_ = false;
        outgoing_.Writer.TryComplete();
    }

    protected void Receive(string text) => Tell(() => Received?.Invoke(text));

    protected void Tell(Action action) => told_ = Tell(told_, Delay, action);

    private async Task Tell(Task before, Task ready, Action action)
    {
        await before;
        await ready;
        post_(() => { if (!silent_) action(); });
    }
}
