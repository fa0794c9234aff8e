using System.Collections.Concurrent;

namespace Duzu;

/// <summary>
/// One line to a server. What happens on it comes from other threads, waits in a queue and is told once a frame,
/// so that listeners always run on the main thread. It serves one attempt; the next one gets a new connection.
/// </summary>
public abstract class Connection : Component
{
    private readonly ConcurrentQueue<Action> connectionActions_ = new();
    protected string url_ = "";
    protected int port_;
    protected bool wsConnecting_;
    protected bool wsReady_;
    protected Action<Connection> openListener_ = Nobody;
    protected Action<Connection, string> messageListener_ = Nobody, errorListener_ = Nobody, closeListener_ = Nobody;

    public string URL => url_;
    public void SetUrl(string url) => url_ = url;

    public void OnOpen(Action<Connection> listener) => openListener_ = listener;
    public void OnMessage(Action<Connection, string> listener) => messageListener_ = listener;
    public void OnError(Action<Connection, string> listener) => errorListener_ = listener;
    public void OnClose(Action<Connection, string> listener) => closeListener_ = listener;

    /// <summary>Starts connecting; the listeners hear how it goes.</summary>
    public abstract void ConnectWs();
    /// <summary>Sends a message; it's dropped while the line isn't open.</summary>
    public abstract void SendMessage(string text);
    public abstract bool IsReadyState();

    /// <summary>Closes the line, when there is one, and ends the connection.</summary>
    public virtual void CloseWs() => Close();

    /// <summary>Ends the connection. What still waits in the queue, or comes late, reaches nobody.</summary>
    public virtual void Close()
    {
        OnOpen(Nobody);
        OnMessage(Nobody);
        OnError(Nobody);
        OnClose(Nobody);
        Object.Destroy();
    }

    /// <summary>Runs an action on the main thread, in order. May be called from any thread.</summary>
    protected void Queue(Action action) => connectionActions_.Enqueue(action);

    protected override void OnFrame()
    {
        while (connectionActions_.TryDequeue(out var action)) Log.Guard(action);
    }

    /// <summary>A connection on an object of its own, which outlives scenes.</summary>
    protected static T Create<T>(string url) where T : Connection, new()
    {
        var connection = new SceneObject(typeof(T).Name).AddComponent<T>();
        connection.SetUrl(url);
        connection.Object.SurviveSceneChanges();
        return connection;
    }

    private static void Nobody(Connection connection) { }
    private static void Nobody(Connection connection, string text) { }
}
