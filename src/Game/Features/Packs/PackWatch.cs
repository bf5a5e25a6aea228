namespace Vantry.Game;

/// <summary>Packs that aren't offered yet: asks for one as soon as any of what it waits for has happened.</summary>
internal sealed class PackWatch(GameFunctionType function, Action<int> ask)
{
    private readonly Dictionary<int, List<ConditionParam>> m_NeedCheck = [];

    // Asked for, and not answered yet.
    private readonly HashSet<int> m_WaitCheck = [];

    // The server knows why not. The next login asks again.
    private readonly HashSet<int> m_Declined = [];

    /// <summary>An answer has come: these are still to be watched.</summary>
    /// <param name="asked">The pack that was asked for; 0 for none.</param>
    public void Watch(IEnumerable<(int Id, List<ConditionParam> Script)> packs, int asked)
    {
        m_WaitCheck.Clear();
        m_NeedCheck.Clear();
        foreach (var (id, script) in packs)
        {
            m_NeedCheck.Add(id, script);
        }
        if (m_NeedCheck.ContainsKey(asked))
        {
            m_Declined.Add(asked);
        }
    }

    /// <summary>No answer came.</summary>
    public void Forget(int pack) => m_WaitCheck.Remove(pack);

    /// <summary>Something of this kind has changed.</summary>
    public void Verify(Condition kind) => Verify(asked => asked.Condition == kind);

    /// <summary>Also what was so before anybody watched.</summary>
    public void VerifyAll() => Verify(static asked => TaskRules.IsState(asked.Condition));

    public void VerifyByServer(int pack)
    {
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(function) && m_WaitCheck.Add(pack))
        {
            ask(pack);
        }
    }

    private void Verify(Predicate<ConditionParam> concerns)
    {
        var met = m_NeedCheck.Where(each => !m_Declined.Contains(each.Key) && each.Value.Exists(asked => concerns(asked) && IsMet(asked)))
            .Select(static each => each.Key).ToArray();
        Array.ForEach(met, VerifyByServer);
    }

    private static bool IsMet(ConditionParam asked)
    {
        bool isMet = false;
        GameTaskMgr.Instance.VerifyTask(asked, (isComplete, _) => isMet = isComplete);
        return isMet;
    }
}
