namespace Vantry.Game;

/// <summary>
/// Where short messages cover neither the title nor the buttons of the topmost form: above a window, above the sheet of a page and its tabs, or at the
/// foot of the screen if there is too little room. They stay below the card that shows gains.
/// </summary>
/// <param name="Bottom">The lower edge of the lowest message, counted from the middle of the screen.</param>
/// <param name="Step">The distance from one message to the next, if they are low enough for it.</param>
internal readonly record struct FreePlace(float Bottom, float Step)
{
    // The middle of the lowest message while only the map is below it.
    private const float c_AboveMap = 200;
    private const float c_Gap = 10;

    // How far the title of a page hangs down, and how high the buttons at its foot reach.
    private const float c_SignDrop = 88;
    private const float c_ButtonsHeight = 124;

    // Higher things don't stand on an edge, but reach across it.
    private const float c_MaxRise = 150;

    /// <param name="heights">The heights of the messages, from the lowest on.</param>
    /// <param name="step">The usual distance from one to the next. If there is little room, they are closer together.</param>
    public static FreePlace Find(IReadOnlyList<float> heights, float step)
    {
        float top = Screen.UISize.Y / 2;
        float ceiling = GameEntry.UI.GetUIForm(UIFormId.RewardInfoForm) is RewardInfoForm { IsModeless: true } gains
            ? gains.CardReach - c_Gap
            : top;
        if (FindTopmostForm() is not { } form)
        {
            return new FreePlace(MathF.Min(c_AboveMap - heights[0] / 2, ceiling - heights.Sum(new FreePlace(0, step).StepAfter)), step);
        }

        var frame = FindFrame(form) ?? FindPanel(form);
        if (frame is ScenePage { Sheet.Height: 0 })
        {
            // Its buttons are at the foot, so that messages hang below its title.
            return new FreePlace(MathF.Min(top - c_SignDrop, ceiling) - heights.Sum(static height => height + c_Gap), 0);
        }

        var page = frame as ScenePage;
        float room = MathF.Min(top - (page == null ? 0 : c_SignDrop), ceiling);
        float edge =
            page != null ? BottomOf(page) + page.Sheet.Height + RiseAbove(page.Sheet, page.Sheet, page.Overlay)
            : frame != null ? BottomOf(frame) + frame.Height + RiseAbove(frame, frame)
            : top;
        if (form.DRUIForm.MaskUnble)
        {
            // Above a low page there are buttons around the house, but none in its middle.
            edge = MathF.Max(edge, c_AboveMap - heights[0] / 2 - c_Gap);
        }

        foreach (float distance in (ReadOnlySpan<float>)[step, 0])
        {
            var place = new FreePlace(edge + c_Gap, distance);
            if (place.Bottom + heights.Sum(place.StepAfter) <= room)
            {
                return place;
            }
        }

        return new FreePlace((page == null ? c_Gap : c_ButtonsHeight) - top, 0);
    }

    /// <summary>The distance from the lower edge of a message with this height to that of the next one.</summary>
    public float StepAfter(float height) => MathF.Max(Step, height + c_Gap);

    // What has no mask leaves the middle free, such as a story or the tools of a map, if it isn't the page of a house.
    private static UGuiForm? FindTopmostForm()
    {
        foreach (var group in (ReadOnlySpan<UIGroupId>)[UIGroupId.Dialog, UIGroupId.Default])
        {
            var forms = GameEntry.UI.GetUIGroup(group).Forms;
            for (int i = forms.Count - 1; i >= 0; i--)
            {
                if (forms[i] is UGuiForm { IsModeless: false } form)
                {
                    return form.DRUIForm.MaskUnble && FindFrame(form) is not ScenePage ? null : form;
                }
            }
        }

        return null;
    }

    // The window or page that is drawn last.
    private static UINode? FindFrame(UINode node)
    {
        if (node is Window)
        {
            return node;
        }

        for (int i = node.Children.Count - 1; i >= 0; i--)
        {
            if (node.Children[i] is UINode { ActiveSelf: true } child && FindFrame(child) is { } frame)
            {
                return frame;
            }
        }

        return node as ScenePage;
    }

    // A form may have a panel of its own, such as the bag. Effects have no size.
    private static UINode? FindPanel(UGuiForm form) =>
        form
            .Children.OfType<UINode>()
            .Where(child => child.ActiveSelf && child.Height > 0 && child.Height < form.Height)
            .MaxBy(static child => child.Height);

    // How far titles, tabs and buttons on the upper edge of something exceed it.
    private static float RiseAbove(UINode edged, params ReadOnlySpan<UINode> holders)
    {
        float edge = BottomOf(edged) + edged.Height;
        float rise = 0;
        foreach (var holder in holders)
        {
            foreach (var child in holder.Children.OfType<UINode>().Where(static child => child.ActiveSelf))
            {
                float bottom = BottomOf(child);
                if (child.Height < c_MaxRise && bottom < edge)
                {
                    // Tabs that change are in a node of no size.
                    rise = MathF.Max(rise, child.Height > 1 ? bottom + child.Height - edge : RiseAbove(edged, child));
                }
            }
        }

        return rise;
    }

    // Counted from the middle of the screen. What grows while it opens counts as it will be.
    private static float BottomOf(UINode node)
    {
        float bottom = -node.Pivot.Y * node.Height;
        for (Node? ancestor = node; ancestor is UINode && ancestor != Roots.UI; ancestor = ancestor.Parent)
        {
            bottom += ancestor.LocalPosition.Y;
        }

        return bottom;
    }
}
