namespace Engine;

/// <summary>A named thing in a scene: a place in the tree, a frame on the canvas, and components.</summary>
public sealed class SceneObject : IScenePart
{
    private readonly List<SceneObject> children_ = [];
    private readonly List<Component> components_ = [];
    private bool activeSelf_ = true;
    /// <summary>Whether its created hooks are under way, and whether its enabled hooks have had their turn.</summary>
    private bool isCreating_, isOn_;
    private bool isGoing_;
    /// <summary>When its layout, or that of anything below it, last changed.</summary>
    internal int ChangedAt;
    internal Settled Widths, Heights;
    internal ViewOrigin? Origin;

    /// <summary>A new object at the top of the active scene, or under a parent.</summary>
    public SceneObject(string name, SceneObject? parent = null) : this(name, true)
    {
        if (parent != null) SetParent(parent, false);
        else MoveTo(Stage.Current.Scenes.Active);
    }

    private SceneObject(string name, bool _)
    {
        Name = name;
        Frame = new Frame(this);
    }

    /// <summary>An object outside of every scene: nothing on it runs until it gets a parent or a scene.</summary>
    public static SceneObject Detached(string name) => new(name, true);

    public string Name { get; set; }
    public string Tag { get; set; } = "";
    public Frame Frame { get; }
    public SceneObject? Parent { get; private set; }
    public Scene? Scene { get; private set; }
    public IReadOnlyList<SceneObject> Children => children_;
    public IReadOnlyList<Component> Components => components_;
    public bool IsDestroyed { get; private set; }

    /// <summary>Whether the object itself is switched on, whatever its parents are; see <see cref="IsActive"/>.</summary>
    public bool ActiveSelf => activeSelf_;
    SceneObject IScenePart.Object => this;
    /// <summary>Whether the object and all its parents are switched on, and part of a scene.</summary>
    public bool IsActive { get; private set; }

    public SceneObject Root => Parent?.Root ?? this;

    public void SetActive(bool active)
    {
        if (IsDestroyed || activeSelf_ == active) return;
        activeSelf_ = active;
        RefreshActive();
        Parent?.LayoutChanged();
    }

    private void RefreshActive()
    {
        var active = activeSelf_ && !isGoing_ && (Parent?.IsActive ?? Scene != null);
        if (active == IsActive) return;
        Stage.Current.Redraw();
        if (active)
        {
            // Created hooks of the whole subtree come before the first enabled hook.
            Frame.Invalidate();
            Activate();
            Enable();
        }
        else Deactivate();
    }

    private void Activate()
    {
        IsActive = isCreating_ = true;
        // Nobody took note of what changed while it was hidden.
        Stage.Current.Layout.Touch(this);
        foreach (var component in components_.ToArray()) component.Create();
        foreach (var child in children_.ToArray())
        {
            if (!child.activeSelf_ || child.Parent != this || !IsActive || child.IsActive) continue;
            child.Activate();
            child.CatchUp();
        }
        isCreating_ = false;
    }

    /// <summary>
    /// Enables an object that a hook has moved here out of another tree, while that tree was being shown: the other tree no longer enables it.
    /// </summary>
    private void CatchUp()
    {
        if (IsActive && !isOn_ && !isCreating_ && Parent is not { isOn_: false }) Enable();
    }

    private void Enable()
    {
        if (!IsActive) return;
        isOn_ = true;
        foreach (var component in components_.ToArray())
            if (IsActive && component.Enabled) component.SetRunning(true);
        foreach (var child in children_.ToArray())
            if (child.IsActive && child.Parent == this) child.Enable();
    }

    private void Deactivate()
    {
        IsActive = isOn_ = false;
        foreach (var component in components_.ToArray())
        {
            component.SetRunning(false);
            // A hook may show it again.
            if (IsActive) return;
            component.StopAllRoutines();
        }
        foreach (var child in children_.ToArray())
            if (child.IsActive && child.Parent == this && !IsActive) child.Deactivate();
    }

    public T AddComponent<T>() where T : Component, new() => (T)Add(new T());

    private Component Add(Component component)
    {
        if (IsDestroyed) throw new InvalidOperationException($"'{Name}' is destroyed");
        component.Object = this;
        components_.Add(component);
        if (!IsActive) return component;
        component.Create();
        if (component.Enabled && IsActive) component.SetRunning(true);
        LayoutChanged();
        return component;
    }

    internal void Forget(Component component)
    {
        components_.Remove(component);
        LayoutChanged();
    }

    /// <summary>The first component that is a T (a class or an interface).</summary>
    public T? GetComponent<T>() where T : class
    {
        foreach (var component in components_)
            if (component is T found) return found;
        return null;
    }

    public IEnumerable<T> GetComponents<T>() where T : class => components_.OfType<T>();

    public T? GetComponentInChildren<T>(bool inactive = false) where T : class
    {
        if (!inactive && !IsActive) return null;
        if (GetComponent<T>() is { } own) return own;
        foreach (var child in children_)
            if (child.GetComponentInChildren<T>(inactive) is { } found) return found;
        return null;
    }

    public T? GetComponentInParent<T>() where T : class => GetComponent<T>() ?? Parent?.GetComponentInParent<T>();

    /// <summary>The components of that type on this object and all its descendants, top down.</summary>
    public IEnumerable<T> GetComponentsInChildren<T>(bool inactive = false) where T : class =>
        Descendants(inactive).SelectMany(o => o.components_).OfType<T>();

    /// <summary>This object and everything below it, top down.</summary>
    public IEnumerable<SceneObject> Descendants(bool inactive = true)
    {
        if (!inactive && !IsActive) yield break;
        yield return this;
        foreach (var child in children_)
            foreach (var below in child.Descendants(inactive)) yield return below;
    }

    /// <summary>A direct child by name, or one further down by a path such as "Content/Title". Inactive ones count.</summary>
    public SceneObject? Find(string path)
    {
        var cut = path.IndexOf('/');
        var name = cut < 0 ? path : path[..cut];
        var child = children_.Find(c => c.Name == name);
        return cut < 0 ? child : child?.Find(path[(cut + 1)..]);
    }

    /// <summary>The first descendant of that name, however deep.</summary>
    public SceneObject? FindDeep(string name) => Descendants().Skip(1).FirstOrDefault(o => o.Name == name);

    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings) return;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            Parent?.LayoutChanged();
            Stage.Current.Redraw();
        }
    }

    public void MoveToFront() => SiblingIndex = int.MaxValue;
    public void MoveToBack() => SiblingIndex = 0;

    private List<SceneObject>? Siblings => Parent != null ? Parent.children_ : Scene?.Roots_;

    /// <param name="keepPlace">Whether the object stays where it is on the screen.</param>
    public void SetParent(SceneObject? parent, bool keepPlace = true)
    {
        if (IsDestroyed || parent == Parent && parent != null) return;
        if (parent != null && (parent.IsDestroyed || parent.IsWithin(this))) throw new InvalidOperationException($"'{Name}' can't go under '{parent.Name}'");
        var place = keepPlace ? Frame.WorldPlace : default;
        Siblings?.Remove(this);
        Parent?.LayoutChanged();
        Parent = parent;
        SetScene(parent != null ? parent.Scene : Scene ?? Stage.Current.Scenes.Active);
        Siblings?.Add(this);
        parent?.LayoutChanged();
        Frame.Invalidate();
        if (keepPlace) Frame.WorldPlace = place;
        RefreshActive();
        CatchUp();
        if (IsActive) Stage.Current.Redraw();
    }

    /// <summary>Makes this a top object of the scene.</summary>
    public void MoveTo(Scene scene)
    {
        if (IsDestroyed) return;
        Siblings?.Remove(this);
        Parent?.LayoutChanged();
        Parent = null;
        SetScene(scene);
        scene.Roots_.Add(this);
        Frame.Invalidate();
        RefreshActive();
        CatchUp();
        if (IsActive) Stage.Current.Redraw();
    }

    public void SurviveSceneChanges() => Root.MoveTo(Stage.Current.Scenes.Permanent);

    private void SetScene(Scene? scene)
    {
        if (Scene == scene) return;
        Scene = scene;
        foreach (var child in children_) child.SetScene(scene);
    }

    public bool IsWithin(SceneObject other) => this == other || (Parent?.IsWithin(other) ?? false);

    internal void LayoutChanged()
    {
        if (IsActive) Stage.Current.Layout.MarkDirty(this);
    }

    /// <summary>Removes the object at the end of the frame.</summary>
    public void Destroy() => Stage.Current.DestroyLater(this);

    public void DestroyNow()
    {
        if (IsDestroyed) return;
        // Whatever its last hooks do, it isn't shown again.
        isGoing_ = true;
        if (IsActive) Deactivate();
        Stage.Current.Redraw();
        foreach (var child in children_.ToArray()) child.DestroyNow();
        foreach (var component in components_.ToArray()) component.DestroyNow();
        Siblings?.Remove(this);
        Parent?.LayoutChanged();
        IsDestroyed = true;
    }

    /// <summary>Makes a new object from the view that this object was made from, without the changes that this object has seen since.</summary>
    public SceneObject Copy(SceneObject? parent = null)
    {
        var copy = (Origin ?? throw new InvalidOperationException($"'{this}' comes from no view, so there is nothing to make another one from")).Create();
        copy.SetActive(activeSelf_);
        if (parent != null) copy.SetParent(parent, false);
        else copy.MoveTo(Scene ?? Stage.Current.Scenes.Active);
        return copy;
    }

    internal void AddBare(Component component)
    {
        component.Object = this;
        components_.Add(component);
    }

    internal void AddBare(SceneObject child)
    {
        child.Parent = this;
        children_.Add(child);
    }

    public override string ToString() => Parent == null ? Name : $"{Parent}/{Name}";
}
