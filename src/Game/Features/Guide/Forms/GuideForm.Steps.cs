namespace Vantry.Game;

// What a step shows: a dark mask with a hole, a finger, and a text.
public sealed partial class GuideForm
{
    private const float c_Margin = 26;
    private const float c_PortraitSize = 108;
    private const float c_PressTime = 0.45f;
    private const float c_MoveTime = 1;
    private const float c_NodTime = 1.6f;
    private const float c_SideFingerScale = 0.7f;
    private const float c_SideFingerDistance = 10;
    private const float c_HopScale = 0.8f;
    private const float c_BeltHeight = 1.5f;
    private const float c_ReactionSeconds = 0.4f;
    private const int c_MapClick = 1;
    private const string c_SidebarButton = "BtnSidebar";

    private GuideMask m_Mask = null!;
    private UINode m_Between = null!;
    private UINode m_Shown = null!;
    private UINode m_Tip = null!;
    private Image m_Finger = null!;
    private TapRing m_Ring = null!;
    private UINode? m_Target;

    // What is visible through the hole in the mask: the target, or a larger part of the form around it.
    private UINode? m_Lit;
    private Vector2 m_TipSize;
    private float m_FingerTime;
    private double m_ShownAt;
    private bool m_IsFingerOut;

    /// <summary>
    /// Hides the finger while the player carries the elf and while the elf works. If the elf is put down elsewhere, the finger returns.
    /// </summary>
    public void HideFinger()
    {
        m_IsFingerOut = false;
        var step = m_Step;
        m_Run.Run(Wait());

        IEnumerator<Wait> Wait()
        {
            do
            {
                yield return Engine.Wait.Seconds(c_Patience);
            } while (Input.Touches.Count > 0 || Guides.IsGuideElfAtWork);

            m_IsFingerOut |= m_Step == step;
        }
    }

    /// <summary>Lets the text hop, and repeats the finger's gesture.</summary>
    public void Repeat()
    {
        m_FingerTime = 0;
        Motions.EndAll(m_Tip);
        m_Tip.LocalScale = new Vector3(c_HopScale);
        m_Tip.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
    }

    protected override UINode Build()
    {
        var form = Ui.Stack(
                new UINode { IsPressTarget = true }
                    .As(out m_Between)
                    .Stretched(),
                Ui.Stack(
                        new GuideMask().As(out m_Mask).Stretched(),
                        new UINode().As(out m_Tip).AtAnchor(0.5f, 0.5f),
                        new TapRing().As(out m_Ring).AtAnchor(0.5f, 0.5f),
                        Ui.Picture("EntityUI/finger", 104).As(out m_Finger).AtAnchor(0.5f, 0.5f)
                    )
                    .As(out m_Shown)
                    .Stretched()
            )
            .Stretched();
        m_Finger.Pivot = new Vector2(0.5f, 0);
        m_Mask.Clicked += () =>
        {
            // The second click of a double click was meant for the step before.
            if (m_Step is { isScreenMask: false, Forced: false } && Clock.Now - m_ShownAt > c_ReactionSeconds)
            {
                FinishStep();
            }
        };
        HideStep();
        return form;
    }

    private static Vector2 MiddleOf(UINode node) => node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size);

    private void HideStep()
    {
        m_Tip.DestroyChildren();
        m_Shown.ActiveSelf = true;
        m_Mask.Step = null;
        m_Mask.TapTarget = null;
        m_Mask.Hole = default;
        m_Target = null;
        m_Lit = null;
        m_Step = null;
        m_IsShown = false;
        m_IsPressed = false;
        m_IsFingerOut = false;
        m_Finger.ActiveSelf = false;
        m_Ring.Press = 0;
        m_Stuck = 0;
        Guides.EndStep();
    }

    private void ShowStep(GuideStepConfig step)
    {
        if (step.isScreenMask)
        {
            TileMgr.Instance.NotifySetScreenMask(() =>
            {
                if (m_Step == step)
                {
                    ShowOnMap(step);
                }
            });
        }
        else if (step.isNeedDelay)
        {
            // The form with the target is still opening.
            m_Run.Delay(c_OpeningSeconds, () => ShowOnUI(step));
        }
        else
        {
            ShowOnUI(step);
        }
    }

    private void OnStepShown(GuideStepConfig step)
    {
        m_StepIndex++;
        m_IsShown = true;
        m_Between.ActiveSelf = false;
        m_Mask.Step = step;
        m_Stuck = 0;
        m_ShownAt = Clock.Now;
        ShowTip(step);
    }

    private void ShowOnMap(GuideStepConfig step)
    {
        var camera = GameEntry.CameraManager;
        var tiles = step.ScreenMaskListPos.Select(static cell => TileMgr.Instance.GetTile(cell.X, cell.Y)).OfType<TileCtrl>().ToArray();
        Array.ForEach(tiles, tile => tile.TryShowGuideBoardMask(step.isCircleMask, step.CircleMaskOffset, step.CircleMaskScale));
        // The camera may still be moving to the map.
        m_Run.Run(Look());

        IEnumerator<Wait> Look()
        {
            yield return Wait.Until(() => !camera.IsLocked);
            var middle =
                tiles.Length == 0
                    ? camera.Position2D
                    : tiles.Aggregate(Vector2.Zero, static (sum, tile) => sum + tile.Pos.ToVector2()) / tiles.Length;
            camera.PlayCameraZoomAndMoveAnim(middle.X, middle.Y, step.CameraZoomValue, step.CameraDelayValue);
            yield return Wait.Seconds(step.ScreenMaskDelayValue);
            OnStepShown(step);
            if (step.isScreenFinger)
            {
                m_IsFingerOut = true;
                m_FingerTime = 0;
                Guides.StartFinger();
            }
        }
    }

    private void ShowOnUI(GuideStepConfig step)
    {
        if (IsOnTargetMap(step))
        {
            m_StepIndex++;
            FinishStep();
            return;
        }

        m_Target = FindTarget(step);
        if (m_Target == null && step.FunctionType != 0)
        {
            Log.Warning("未找到模块入口  " + step.FunctionType);
            Guides.SetWaitGuide(m_Config!.GuideID);
            return;
        }

        if (m_Target != null && step.FunctionType != 0)
        {
            MainForm.Reveal(m_Target);
        }

        if (m_Target == null && (step.GuideGameObjct != "" || step.ListenBtnTag != "" && step.FingerPos == Vector2.Zero))
        {
            Log.Warning("未找到游戏对象:" + step.GuideGameObjct + step.ListenBtnTag);
            Guides.CutDone(needNext: true, doNotDone: false);
            return;
        }

        m_Mask.TapTarget = step.Forced ? m_Target : null;
        m_Lit = step.GuideExtraGameObjct == "" ? m_Target : Find(step.GuideExtraGameObjct) ?? m_Target;
        m_IsFingerOut = step.isFinger || step.Forced;
        PlaceHole(step);
        OnStepShown(step);
    }

    // The player is already where the entrance leads, so another tap on it would lead away.
    private static bool IsOnTargetMap(GuideStepConfig step) =>
        step.FunctionType switch
        {
            GameFunctionType.MainMap => MapMgr.Instance.IsInGardenMap,
            GameFunctionType.OperateMap => MapMgr.Instance.IsInHomeMap,
            _ => step.ListenBtnTag == c_SidebarButton && Guides.m_MainForm is { IsSidebarOut: true },
        };

    private static UINode? FindTarget(GuideStepConfig step)
    {
        if (step.FunctionType != 0)
        {
            // The sidebar has just been opened, so its entrances need their places first.
            LayoutBox.Refresh(Roots.UI);
            if (
                Guides.m_MainForm is not { Available: true } mainForm
                || !mainForm.EntranceBtnSerialIdDic.TryGetValue(step.FunctionType, out int serialId)
            )
            {
                return null;
            }

            var entrance = GameEntry.UISubView.GetUISubView(serialId);
            return entrance is { Active: true } ? entrance : null;
        }

        string path = step.isFinger ? step.ListenBtnTag : step.GuideGameObjct;
        return path == c_SidebarButton ? Guides.m_MainForm?.BtnSidebar
            : path == "" ? null
            : Find(path);
    }

    // The path consists of a form and the name of any node inside it.
    private static UINode? Find(string path)
    {
        LayoutBox.Refresh(Roots.UI);
        return path.Split('/').Aggregate((UINode?)Roots.UI, static (above, name) => above == null ? null : Below(above, name));

        static UINode? Below(UINode node, string name)
        {
            foreach (var child in node.Children.OfType<UINode>().Where(static child => child.ActiveSelf))
            {
                if ((child.Name == name ? child : Below(child, name)) is { } found)
                {
                    return found;
                }
            }

            return null;
        }
    }

    private void PlaceHole(GuideStepConfig step)
    {
        if (step.isFinger || step.MaskSize == Vector2.Zero && m_Target == null)
        {
            return;
        }

        var size = step.MaskSize;
        var center = step.MaskPos with { X = step.MaskPos.X + step.dir * Screen.DesignSize.X / 2 };
        if (m_Lit != null)
        {
            var place = m_Mask.BoundsOf(m_Lit);
            center = new Vector2(place.MidX, -place.MidY);
            size = size == Vector2.Zero ? new Vector2(place.Width + c_Margin, place.Height + c_Margin) : size;
        }

        m_Mask.Hole = SKRect.Create(center.X - size.X / 2, -center.Y - size.Y / 2, size.X, size.Y);
    }

    // The target may still be moving while its form opens, so the hole follows it.
    private void FollowTarget(GuideStepConfig step)
    {
        var last = m_Mask.Hole;
        PlaceHole(step);
        if (m_Mask.Hole != last)
        {
            m_Tip.AnchoredPosition = TipPlace(step, m_TipSize);
        }
    }

    // On the map the finger performs the gesture; on forms it moves up and down above its target.
    private void Point()
    {
        m_Ring.Press = 0;
        if (m_Target is { Active: false } && m_Step!.isFinger)
        {
            // If the list was rebuilt, the target is another node now.
            m_Target = FindTarget(m_Step) ?? m_Target;
        }

        m_Finger.ActiveSelf =
            m_IsFingerOut && (m_Step!.isScreenMask || m_Target is { Active: true } || m_Target == null && m_Step.isFinger);
        if (!m_Finger.ActiveSelf)
        {
            return;
        }

        var step = m_Step!;
        m_FingerTime += Clock.Delta;
        Vector2 at;
        float press = 0;
        float nod = 0;
        float side = 0;
        if (step.isScreenMask)
        {
            (press, float progress) = Gesture(step.ScreenFingerAnimalName);
            Vector2 start = PlaceOf(step.ScreenFingerStartPos, step);
            Vector2 end = PlaceOf(step.ScreenFingerEndPos, step);
            if (GuideManager.BeginsWithElf(step, step.ScreenFingerStartPos))
            {
                // The finger takes the elf by the belt, from behind, so that its face stays visible.
                start.Y += c_BeltHeight * Camera.Main.PixelsPerUnit / Screen.UIScale;
                side = MathF.Sign(start.X - end.X);
            }

            at = Vector2.Lerp(start, end, progress);
        }
        else
        {
            // For an entrance the finger points at its picture, because its name may be next to those of others.
            at =
                m_Target == null
                    ? step.FingerPos
                    : m_Mask.ToLocal(MiddleOf(step.FunctionType == 0 ? m_Target : m_Target.GetInChildren<Image>() ?? m_Target));
            nod = MathF.Abs(MathF.Sin(m_FingerTime / c_NodTime * MathF.Tau));
            press = step.clickType == c_MapClick ? 1 - nod : 0;
        }

        PlaceFinger(step, at, side, press, nod);
    }

    // Whether more of what is lit lies above the target than below it.
    private bool IsBelowWords =>
        m_Lit != null
        && m_Target != null
        && m_Mask.BoundsOf(m_Target) is var target
        && m_Mask.BoundsOf(m_Lit) is var lit
        && target.Top - lit.Top > target.Height;

    /// <param name="side">1 or -1 if the finger must come from the right or the left.</param>
    /// <param name="nod">How far the finger is raised, from 0 to 1.</param>
    private void PlaceFinger(GuideStepConfig step, Vector2 at, float side, float press, float nod)
    {
        float size = 1 - press * 0.14f;
        // The finger points from above. For the map's buttons and in the upper half of the screen it points from the side, so that it
        // covers nothing, and from below if the target stands below words that belong to it.
        var from = new Vector2(0, IsBelowWords ? -1 : 1);
        if (side != 0)
        {
            from = new Vector2(side, 0);
        }
        else if (step.FunctionType != 0 || !IsBelowWords && at.Y > Screen.UISize.Y / 2 - m_Finger.Height)
        {
            from = new Vector2(at.X > 0 ? -1 : 1, 0);
        }

        bool isAbove = from.Y > 0;
        m_Finger.LocalScale = new Vector3(isAbove ? size : size * c_SideFingerScale);
        m_Finger.LocalEulerAngles = new Vector3(0, 0, from.Y < 0 ? 180 : -90 * from.X);
        m_Finger.AnchoredPosition = at + from * (isAbove ? 16 * nod : 8 * nod + c_SideFingerDistance);
        m_Ring.AnchoredPosition = at;
        m_Ring.Press = press;
    }

    // The finger taps once or twice, or drags to its end point. For any other animation name it taps once and stays.
    private (float Press, float Way) Gesture(string name)
    {
        bool isDrag = name == "Drag";
        float presses = name == "ClickDouble" ? 2 : 1;
        float time = m_FingerTime;
        time = isDrag || name is "" or "Click" or "ClickDouble" ? time % (presses * c_PressTime + c_MoveTime) : Math.Min(time, c_PressTime);
        float progress = Eases.InOutSine(Math.Clamp((time - presses * c_PressTime) / c_MoveTime, 0, 1));
        float press = 0;
        if (isDrag)
        {
            press = Math.Min(1, time / c_PressTime);
        }
        else if (time < presses * c_PressTime)
        {
            press = MathF.Sin(time % c_PressTime / c_PressTime * MathF.PI);
        }

        return (press, progress);
    }

    private Vector2 PlaceOf(GuideCell cell, GuideStepConfig step) =>
        m_Mask.ToLocal(Camera.Main.WorldToUI(GameUtility.GetTileV2PosByCoord(cell.X, cell.Y) + step.ScreenFingerOffsetPos));

    private void ShowTip(GuideStepConfig step)
    {
        if (step.TipContent == "")
        {
            return;
        }

        string text = Texts.Get(step.TipContent);
        var size = new Vector2(MathF.Max(step.TipBoxSize.X, 560), MathF.Max(step.TipBoxSize.Y, 150));
        var box = m_Tip.Add(new Surface("Speech", PageSurfaces.SpeechBubble, 34).Sized(size.X, size.Y).AtAnchor(0.5f, 0.5f));
        float start = 34;
        if (step.TipImagePath != "")
        {
            box.Add(Ui.Picture(step.TipImagePath, size.Y - 30).AtAnchor(0, 0.5f, 18));
            start = size.Y + 6;
        }
        else if (step.ItemEntityID > 0 || step.TipInsideImagePath != "")
        {
            bool isAbove = step.TipInsideImgPos.Y > size.Y / 2;
            string picture = step.ItemEntityID > 0 ? UIExtension.GetUIEntityAssetName(step.ItemEntityID) : step.TipInsideImagePath;
            box.Add(
                Ui.Picture(picture, 130 * step.TipInsideImageScale * (isAbove ? 1.6f : 1))
                    .AtAnchor(isAbove ? 0.5f : 0, isAbove ? 1 : 0.5f, isAbove ? 0 : 18, isAbove ? 120 : 0)
            );
            start = isAbove ? start : 156;
        }

        box.Add(Ui.Paragraph(text, Role.Body, 0.5f).Stretched(start, 16, 30, 16));
        box.Add(new Portrait($"Elf/{Species.Petalpip}").Sized(c_PortraitSize).AtAnchor(0, 0, 16, -c_PortraitSize - 4));
        if (step is { isFinger: false, isScreenMask: false, Forced: false })
        {
            box.Add(
                new Surface("Pill", PageSurfaces.Pill)
                    .Sized(230, 40)
                    .AtAnchor(0.5f, 0, 0, -52)
                    .With(Ui.Text(Texts.Get("Common/TapToGoOn"), Role.Note, 0.5f).Stretched(14, 0, 14))
            );
        }

        m_TipSize = size;
        m_Tip.AnchoredPosition = TipPlace(step, size);
        m_Tip.LocalScale = Vector3.Zero;
        m_Tip.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
    }

    // The text stands where the script says, or beside the target, and always within the screen.
    private Vector2 TipPlace(GuideStepConfig step, Vector2 size)
    {
        var place = step.TipPosition;
        var shown = m_Mask.Hole.IsEmpty && m_Target != null ? m_Mask.BoundsOf(m_Target) : m_Mask.Hole;
        if (place == Vector2.Zero && !shown.IsEmpty)
        {
            float away = size.Y / 2 + c_PortraitSize + c_Margin;
            place.Y = -shown.MidY < 0 ? -shown.Top + away + 60 : -shown.Bottom - size.Y / 2 - 60;
        }

        if (!shown.IsEmpty && place.Y > -shown.MidY)
        {
            // The speaker's portrait must not cover the target.
            place.Y = MathF.Max(place.Y, -shown.Top + size.Y / 2 + c_PortraitSize + 16);
        }

        float room = Screen.UISize.Y / 2 - size.Y / 2 - 20;
        return new Vector2(0, Math.Clamp(place.Y, -room + c_PortraitSize, room));
    }
}
