/*
 * Runs a shell game with three bushes and a limited number of wrong guesses. PlayShuffleAnim hides
 * the elf in a random bush, swaps bushes in pairs and then enables the taps; OnBtnGrass judges a
 * tap, lets the elf jump out, and either ends the game or shuffles again. The elf's node is a
 * child of the bush it hides in, so it travels along and its parent tells where it is. While
 * m_Sequence is set, an animation is running and taps are ignored.
 */
namespace Vantry.Game;

/// <summary>An elf hides in one of three bushes, which change places faster and faster.</summary>
public sealed class FindElfMiniGameForm : MiniGameFormBase
{
    private const int MaxRemainingNum = 3;
    private const float c_BushDistance = 240;
    private const float c_JumpHeight = 150;
    private const float c_BendHeight = 80;
    private const float c_GapHeight = 60;
    private const float c_RestSeconds = 2;

    private static readonly Vector2 m_StartPos = new(0, 240);
    private static readonly (int A, int B)[] s_Pairs = [(0, 1), (0, 2), (1, 2)];

    /// <summary>
    /// Ordered by button index and never rearranged, so the index a tap brings stays valid after
    /// the swaps.
    /// </summary>
    private readonly FindElfMiniGameFormItem[] m_Items = new FindElfMiniGameFormItem[3];

    // The bushes in their current order, from the left.
    private readonly FindElfMiniGameFormItem[] m_Places = new FindElfMiniGameFormItem[3];
    private UINode m_Container = null!;
    private UINode m_UIEntityAnchoring = null!;
    /// <summary>
    /// Set by a callback once the elf has been opened, and null until then.
    /// </summary>
    private UIEntityItem? m_UIEntityItem;
    private Sequence? m_Sequence;
    private DRFindElfMiniGame m_DRFindElfGame = null!;
    private int m_RemainingNum;

    protected override UINode Build()
    {
        var page = new ScenePage(
            Texts.Get("UI/MiniGameHouse/FindElf"),
            Scenery.Garden with
            {
                HorizonHeight = 640,
                Clearing = 0.55f,
                Props =
                    "Thing/PinkTree@0.1,600*1.6 Thing/AppleTree@0.9,612*1.7 Thing/Flowers@0.12,150*1.7 Thing/Flowers@0.88,110*1.7 Thing/Flowers@0.5,60*1.4",
            }
        );
        m_Container = page.Scene.Add(Ui.Box(10, 10).Named("m_Container").FromCenter(0, 190));
        for (int i = 0; i < m_Items.Length; i++)
        {
            // Each closure needs a variable of its own. Captured directly, i would be 3 for all
            // buttons after the loop.
            int index = i;
            m_Items[i] = m_Container.Add(new FindElfMiniGameFormItem(() => OnBtnGrass(index)));
        }

        m_UIEntityAnchoring = m_Container.Add(Ui.Box(210, 210).Named(nameof(UIEntityAnchoring)).AtAnchor(0.5f, 0.5f));
        return AddGameFrame(page);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_DRFindElfGame = GameEntry.ConfigTable.Tables.DTFindElfMiniGame[m_ConfigId];
        m_RemainingNum = MaxRemainingNum;
        RefreshRemainingNum();
        for (int i = 0; i < m_Items.Length; i++)
        {
            m_Places[i] = m_Items[i];
            // The positions are -240, 0 and 240. Swaps of an earlier game may have left the bushes
            // elsewhere.
            m_Items[i].AnchoredPosition = new Vector2((i - 1) * c_BushDistance, 0);
            m_Items[i].HideFinger();
        }

        // The last game may have ended with the elf inside a bush, hidden, so parent, position and
        // visibility are all restored.
        m_UIEntityAnchoring.SetParent(m_Container, keepWorldPose: false);
        m_UIEntityAnchoring.AnchoredPosition = m_StartPos;
        m_UIEntityAnchoring.ActiveSelf = true;
        WhileOpen.OpenUIEntity(
            m_DRFindElfGame.ElfID,
            new UIEntityItemParam { parent = m_UIEntityAnchoring, OnOpen = elf => m_UIEntityItem = elf }
        );
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        foreach (var item in m_Items)
        {
            item.HideFinger();
            Motions.EndAll(item);
        }

        m_Sequence?.End();
        m_Sequence = null;
        m_UIEntityItem = null;
        base.OnClose(isShutdown, userData);
    }

    protected override void OnGameStart()
    {
        base.OnGameStart();
        PlayShuffleAnim();
    }

    protected override void OnGamePause()
    {
        base.OnGamePause();
        SetPaused(true);
    }

    protected override void OnGameResume()
    {
        base.OnGameResume();
        SetPaused(false);
    }

    // The rating depends only on whether the elf was found, not on the time.
    protected override MiniGameRating CalculateGameRating() => m_CurrGameRating = m_RemainingNum > 0 ? MiniGameRating.A : MiniGameRating.D;

    private void SetPaused(bool isHeld)
    {
        if (m_Sequence != null)
        {
            m_Sequence.IsPaused = isHeld;
        }
    }

    /// <summary>
    /// Without the cast the division would be one of integers, and 2 of 3 would show as 0 instead
    /// of 0.67.
    /// </summary>
    private void RefreshRemainingNum() =>
        ShowState(Texts.Get("UI/MiniGame/FindElf/Count", m_RemainingNum, MaxRemainingNum), (float)m_RemainingNum / MaxRemainingNum);

    private void PlayShuffleAnim()
    {
        var elf = m_UIEntityAnchoring;
        var bush = m_Items[Random.Shared.Next(m_Items.Length)];
        var row = m_DRFindElfGame;
        m_Sequence = WhileOpen
            .Sequence()
            .Append(elf.MoveTo(new Vector3(bush.AnchoredPosition + new Vector2(0, c_JumpHeight), 0), 0.5f))
            .AppendCallback(() =>
            {
                // From here on the elf's coordinates are relative to the bush, so the move to zero
                // below ends at the bush's own position. As the first child it is drawn behind the
                // leaves.
                elf.SetParent(bush);
                elf.SiblingIndex = 0;
                bush.PlayOnceEffectAnim();
                PlayUISound(SoundId.ElfHides);
            })
            .Append(elf.MoveTo(Vector3.Zero, 0.2f))
            .AppendCallback(() => elf.ActiveSelf = false);
        for (int i = 0; i < row.MoveNum; i++)
        {
            // The speed grows evenly from X towards Y, and the duration is 8 divided by it. With
            // speeds 10 to 20 and 5 moves, the first swap takes 8 / 10 = 0.8 seconds and the last
            // 8 / 18 = 0.44.
            float seconds = 8 / (row.MoveSpeed.X + MathF.Abs(row.MoveSpeed.Y - row.MoveSpeed.X) / row.MoveNum * i);
            // The swap is chosen when the callback runs, from the order the earlier swaps have
            // left. The short extra interval lets both bushes arrive before one of them is sent
            // off again.
            m_Sequence.AppendCallback(() => Swap(seconds)).AppendInterval(seconds + 0.02f);
        }

        // The fingers appear 0.2 seconds before taps count, because m_Sequence becomes null only
        // at the end.
        m_Sequence
            .AppendCallback(() => Array.ForEach(m_Items, static item => item.ShowFinger()))
            .AppendInterval(0.2f)
            .OnComplete(() => m_Sequence = null);
    }

    private void Swap(float seconds)
    {
        PlayUISound(SoundId.LeavesSwap);
        var (a, b) = s_Pairs[Random.Shared.Next(s_Pairs.Length)];
        var left = m_Places[a];
        var right = m_Places[b];
        // The order is updated at once, and the paths are computed from place numbers rather than
        // from the bushes' positions, so small errors can't add up.
        m_Places[a] = right;
        m_Places[b] = left;
        Vector3 from = new((a - 1) * c_BushDistance, 0, 0);
        Vector3 to = new((b - 1) * c_BushDistance, 0, 0);
        Vector3 middle = (from + to) / 2;
        Vector3 bend = new(0, c_BendHeight, 0);
        // The bush that passes below is drawn in front.
        left.SiblingIndex = 0;
        // The two bushes take opposite arcs to avoid each other. For places 0 and 2 the left one
        // passes through (0, 80) and the right one through (0, -80).
        left.MoveAlong([middle + bend, to], seconds);
        right.MoveAlong([middle - bend, from], seconds);
    }

    private void OnBtnGrass(int index)
    {
        if (m_IsPause || m_Sequence != null || m_RemainingNum <= 0)
        {
            return;
        }

        // Has to be read before the jump, which moves the elf back to the container.
        var bush = (UINode)m_UIEntityAnchoring.Parent!;
        bool isFound = bush == m_Items[index];
        m_Items[index].PlayOnceEffectAnim();
        if (!isFound)
        {
            m_RemainingNum--;
            RefreshRemainingNum();
        }

        // Above a bush the elf would seem to have been in that one.
        var gap = new Vector2(MathF.CopySign(c_BushDistance / 2, bush.AnchoredPosition.X), c_GapHeight);
        PlayJumpOutOfGrassAnim(
            isFound ? m_StartPos : gap,
            () =>
            {
                if (isFound)
                {
                    m_UIEntityItem?.ChangeAnima(ElfBody.Cute);
                }
                else
                {
                    m_UIEntityItem?.OpenElfEmoji("RestEmoji_04");
                }

                // A new sequence keeps taps blocked while the player looks at the elf.
                m_Sequence = WhileOpen.Sequence().AppendInterval(c_RestSeconds);
                m_Sequence.OnComplete(() =>
                {
                    m_Sequence = null;
                    if (isFound || m_RemainingNum <= 0)
                    {
                        GameOver();
                    }
                    else
                    {
                        PlayShuffleAnim();
                    }
                });
            }
        );
    }

    private void PlayJumpOutOfGrassAnim(Vector2 goal, Action onComplete)
    {
        Array.ForEach(m_Items, static item => item.HideFinger());
        PlayUISound(SoundId.ElfFound);
        var elf = m_UIEntityAnchoring;
        elf.ActiveSelf = true;
        m_Sequence = WhileOpen
            .Sequence()
            .Append(elf.MoveTo(new Vector3(0, c_JumpHeight, 0), 0.2f))
            .AppendCallback(() =>
            {
                elf.SetParent(m_Container);
                elf.SiblingIndex = 0;
            })
            .Append(elf.MoveTo(new Vector3(goal, 0), 0.5f));
        m_Sequence.OnComplete(() =>
        {
            // Must be cleared before the callback, which stores the next sequence in the same
            // field. In the other order that one would be lost and taps allowed too early.
            m_Sequence = null;
            onComplete();
        });
    }
}
