namespace Vantry.Engine;

/// <summary>
/// Opens and closes forms by their asset paths. A form opens in a later frame, when its template is built, or within the call if a closed
/// instance exists. A form that is closed while it loads never shows. Closing an unknown or old id does nothing.
/// </summary>
public sealed class UIComponent(TemplateComponent templates, EventPool events) : FrameworkComponent
{
    private readonly List<UIGroup> m_Groups = [];
    private readonly Dictionary<int, Loading> m_Loading = [];
    private readonly ObjectPool<string, UIForm> m_Pool = new(static form => form.Destroy());
    private readonly List<UIForm> m_Closed = [];

    private int m_SerialId;
    private bool m_IsShutdown;

    public override FrameStep Step => FrameStep.Forms;

    public IReadOnlyList<UIGroup> UIGroups => m_Groups;

    /// <summary>Adds a group of forms. Groups with a higher depth are drawn above the others.</summary>
    public UIGroup AddUIGroup(string name, int depth)
    {
        var group = new UIGroup(name, depth);
        int index = m_Groups.FindLastIndex(other => other.Depth <= depth) + 1;
        m_Groups.Insert(index, group);
        Roots.UI.Add(group.Node);
        for (int i = 0; i < m_Groups.Count; i++)
        {
            m_Groups[i].Node.SetAsLastSibling();
        }

        return group;
    }

    public UIGroup? GetUIGroup(string name) => m_Groups.Find(group => group.Name == name);

    public UIForm? GetUIForm(int serialId) => Find(form => form.SerialId == serialId);

    public UIForm? GetUIForm(string assetName) => Find(form => form.AssetName == assetName);

    public bool HasUIForm(int serialId) => GetUIForm(serialId) != null;

    public bool HasUIForm(string assetName) => GetUIForm(assetName) != null;

    public bool IsLoadingUIForm(int serialId) => m_Loading.ContainsKey(serialId);

    public bool IsLoadingUIForm(string assetName) => m_Loading.Values.Any(loading => loading.AssetName == assetName);

    /// <summary>The serial ids of a group's forms that are still loading.</summary>
    public IEnumerable<int> GetLoadingSerialIds(UIGroup group) =>
        m_Loading.Where(form => form.Value.Group == group).Select(form => form.Key);

    /// <summary>Returns the form's serial id, by which it can also be closed while it loads.</summary>
    public int OpenUIForm(string assetName, string groupName, int priority = 0, bool pauseCoveredUIForm = false, object? userData = null)
    {
        var group = GetUIGroup(groupName) ?? throw new ArgumentException($"There is no UI group '{groupName}'.");
        int serialId = ++m_SerialId;
        if (m_Pool.Spawn(assetName) is { } form)
        {
            Open(form, serialId, group, pauseCoveredUIForm, userData);
            return serialId;
        }

        var request = templates.Load(
            assetName,
            priority,
            node => OnLoaded(node, assetName, serialId, group, pauseCoveredUIForm, userData),
            message => OnFailed(assetName, serialId, message, userData)
        );
        m_Loading.Add(serialId, new Loading(assetName, group, request));
        return serialId;
    }

    public void CloseUIForm(int serialId)
    {
        if (m_Loading.Remove(serialId, out var loading))
        {
            loading.Request.End();
        }
        else if (GetUIForm(serialId) is { } form)
        {
            CloseUIForm(form);
        }
    }

    public void CloseUIForm(UIForm form)
    {
        if (!form.Available || !form.UIGroup.Forms.Contains(form))
        {
            return;
        }

        form.UIGroup.Remove(form);
        form.Close(m_IsShutdown);
        form.UIGroup.Refresh();
        events.Fire(this, CloseUIFormCompleteEventArgs.Create(form.UIGroup));
        m_Closed.Add(form);
    }

    public void CloseAllLoadedUIForms()
    {
        foreach (var form in m_Groups.SelectMany(static group => group.Forms).Reverse().ToArray())
        {
            CloseUIForm(form);
        }
    }

    public void CloseAllLoadingUIForms()
    {
        foreach (int serialId in m_Loading.Keys.ToArray())
        {
            CloseUIForm(serialId);
        }
    }

    /// <summary>Brings an open form to the top of its group.</summary>
    public void RefocusUIForm(UIForm form, object? userData = null)
    {
        form.UIGroup.Refocus(form);
        form.UIGroup.Refresh();
        form.OnRefocus(userData);
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        Recycle();
        m_Pool.Update();
        for (int g = 0; g < m_Groups.Count; g++)
        {
            var forms = m_Groups[g].Forms;
            for (int i = forms.Count - 1; i >= 0; i--)
            {
                // The update of a form may close others.
                if (i < forms.Count && forms[i].IsWarmingUp)
                {
                    forms[i].ContinueWarmup();
                }

                if (i < forms.Count && !forms[i].IsPaused)
                {
                    Update(forms[i], elapseSeconds, realElapseSeconds);
                }
            }
        }
    }

    protected internal override void OnShutdown()
    {
        m_IsShutdown = true;
        CloseAllLoadingUIForms();
        CloseAllLoadedUIForms();
        Recycle();
        m_Pool.Clear();
        m_Groups.ForEach(static group => group.Node.Destroy());
        m_Groups.Clear();
    }

    private static void Update(UIForm form, float elapseSeconds, float realElapseSeconds)
    {
        try
        {
            form.OnUpdate(elapseSeconds, realElapseSeconds);
        }
        catch (Exception error)
        {
            Log.Error(error, form.Name);
        }
    }

    // A closed instance is opened again one frame later at the earliest, because the code that closed it may still use it.
    private void Recycle()
    {
        for (int i = 0; i < m_Closed.Count; i++)
        {
            Guard.Run(m_Closed[i], static form => form.OnRecycle(), m_Closed[i].Name);
            m_Pool.Unspawn(m_Closed[i].AssetName, m_Closed[i]);
        }

        m_Closed.Clear();
    }

    private void OnLoaded(Node node, string assetName, int serialId, UIGroup group, bool pauseCoveredUIForm, object? userData)
    {
        m_Loading.Remove(serialId);
        if (node is not UIForm form)
        {
            node.Destroy();
            OnFailed(assetName, serialId, "The template is no form.", userData);
            return;
        }

        form.AssetName = assetName;
        form.Name = Path.GetFileNameWithoutExtension(assetName);
        form.ActiveSelf = false;
        form.SetParent(group.Node, keepWorldPose: false);
        try
        {
            form.Initialize(userData);
        }
        catch (Exception error)
        {
            Log.Error(error, form.Name);
            form.Destroy();
            OnFailed(assetName, serialId, error.Message, userData);
            return;
        }

        Open(form, serialId, group, pauseCoveredUIForm, userData);
    }

    private void Open(UIForm form, int serialId, UIGroup group, bool pauseCoveredUIForm, object? userData)
    {
        form.SerialId = serialId;
        form.PauseCoveredUIForm = pauseCoveredUIForm;
        group.Add(form);
        // The event is queued first, so that for a form that closes itself while it opens, "opened" is reported before "closed".
        events.Fire(this, OpenUIFormSuccessEventArgs.Create(form));
        form.Open(userData);
        group.Refresh();
    }

    private void OnFailed(string assetName, int serialId, string message, object? userData)
    {
        m_Loading.Remove(serialId);
        Log.Warning($"Open UI form failure, asset name '{assetName}', error message '{message}'.");
        events.Fire(this, OpenUIFormFailureEventArgs.Create(assetName));
    }

    private UIForm? Find(Predicate<UIForm> match)
    {
        foreach (var group in m_Groups)
        {
            foreach (var form in group.Forms)
            {
                if (match(form))
                {
                    return form;
                }
            }
        }

        return null;
    }

    private readonly record struct Loading(string AssetName, UIGroup Group, Owned Request);
}
