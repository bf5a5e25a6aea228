namespace Vantry.Engine;

/// <summary>Forms on one level of the screen. The one that was opened or refocused last is on top.</summary>
public sealed class UIGroup
{
    private readonly List<UIForm> m_Forms = [];

    internal UIGroup(string name, int depth)
    {
        Name = name;
        Depth = depth;
        Node = new UINode(name);
        Node.Stretch();
    }

    public string Name { get; }
    public int Depth { get; }
    public UINode Node { get; }

    /// <summary>The open forms, from the lowest to the topmost.</summary>
    public IReadOnlyList<UIForm> Forms => m_Forms;

    /// <summary>The topmost open form.</summary>
    public UIForm? CurrentUIForm => m_Forms.Count > 0 ? m_Forms[^1] : null;

    internal void Add(UIForm form)
    {
        form.IsPaused = false;
        form.IsCovered = false;
        form.UIGroup = this;
        form.SetParent(Node, keepWorldPose: false);
        form.SetAsLastSibling();
        m_Forms.Add(form);
    }

    internal void Remove(UIForm form) => m_Forms.Remove(form);

    internal void Refocus(UIForm form)
    {
        m_Forms.Remove(form);
        m_Forms.Add(form);
        form.SetAsLastSibling();
    }

    /// <summary>Tells every form, from the top down, its depth and whether it is paused or covered.</summary>
    internal void Refresh()
    {
        bool isPaused = false;
        bool isCovered = false;
        var forms = m_Forms.ToArray();
        for (int i = forms.Length - 1; i >= 0; i--)
        {
            var form = forms[i];
            if (!form.Available)
            {
                continue;
            }

            form.DepthInUIGroup = i + 1;
            Guard.Run(form, static moved => moved.OnDepthChanged(moved.UIGroup.Depth, moved.DepthInUIGroup), form.Name);
            if (form.IsPaused != isPaused)
            {
                form.IsPaused = isPaused;
                Guard.Run(isPaused ? form.OnPause : form.OnResume, form.Name);
            }

            if (form.IsCovered != isCovered)
            {
                form.IsCovered = isCovered;
                Guard.Run(isCovered ? form.OnCover : form.OnReveal, form.Name);
            }

            isCovered = true;
            isPaused |= form.PauseCoveredUIForm;
        }
    }
}
